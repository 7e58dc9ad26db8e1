/*
 * Publishes preview beams from the origin and checks which of them reach a box, through the
 * receiver mask and the manager's descriptions.
 */
using Vantor.Rendering;

namespace Vantor.Tests.Car;

public sealed class HeadlightReceiverTests : SceneTest
{
    [Fact]
    public void A_preview_holds_its_first_four_beams_and_each_reaches_only_what_is_in_its_cone()
    {
        // The fifth beam points ahead like the first and third, so it would show up beside A and C
        // if it were kept.
        Vector3[] aims = [Vector3.Forward, Vector3.Back, Vector3.Forward, Vector3.Right, Vector3.Forward];
        VantorHeadlightManager.PublishPreview(
            [.. aims.Select(aim => new VantorHeadlightManager.PreviewBeam(default, aim, Color.White, 30, 50, 20))]);
        VantorHeadlightManager.PublishFrame();

        uint mask = VantorReceiverTiers.BeamMask(new Bounds(Vector3.Forward * 10, Vector3.One));
        VantorReceiverTiers.CountDraw(ReceiverClass.CriticalExact, mask);
        Assert.EndsWith(" AC=1", VantorReceiverTiers.Describe(currentFrame: true));
        // Still on the axis of A and C, but beyond their reach.
        Assert.Equal(0u, VantorReceiverTiers.BeamMask(new Bounds(Vector3.Forward * 40, Vector3.One)));
        Assert.Contains("beam D: owner=3 slot=-1", VantorHeadlightManager.DescribeWorldSlots());

        VantorHeadlightManager.ClearPreview();
        Assert.EndsWith("worldSlots=0 keyword=off", VantorHeadlightManager.Describe());
    }
}
