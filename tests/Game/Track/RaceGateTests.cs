/*
 * Counts the enabled mesh renderers under a finish gate to tell whether its word is drawn, from 20
 * m away, from 5 m away and while the gate is half faded.
 */
using Vantor.Track;

namespace Vantor.Tests.Track;

public sealed class RaceGateTests : SceneTest
{
    [Fact]
    public void TheWordOfAGateThatFadesDoesNotComeBackAsTheCameraStaysBehind()
    {
        Node eye = new Node("Eye").Add(new Camera { isMain = true }).Node;
        var gate = new Node("Gate") { Position = new(0f, 0f, 20f) }.Add(new HologramRaceGate());
        gate.ShowFinish();
        Assert.True(ShowsWordFrom(0f));
        Assert.False(ShowsWordFrom(15f));
        gate.SetVisibility(0.5f);
        Assert.False(ShowsWordFrom(0f));
        gate.SetVisibility(1f);
        Assert.True(ShowsWordFrom(0f));

        // Its light on the road and the chequered strip stay.
        bool ShowsWordFrom(float z)
        {
            eye.Position = new Vector3(0f, 0f, z);
            GameLoop.Advance();
            // Two renderers stay on without the word, so a third is the proof of it.
            return gate.Node.Tree().Count(node => node.Get<MeshRenderer>() is { Enabled: true }) > 2;
        }
    }
}
