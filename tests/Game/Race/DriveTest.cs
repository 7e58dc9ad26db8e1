/*
 * Opens the first stage and starts the race at once, so that a derived test begins with half a
 * second already played. The input helpers advance a frame after each event they send, because a
 * press and a release within one frame could go unseen.
 */
using Vantor.App;
using Vantor.Race;

namespace Vantor.Tests;

/// <summary>The real game on its first stage, played through fingers and keys.</summary>
public abstract class DriveTest : SceneTest
{
    protected DriveTest()
    {
        GameStartup.Stages.Run(() => Drive = TestDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments())));
        Drive.Manager.StartAtOnce();
        GameLoop.AdvanceFor(0.5f);
    }

    protected TestDrive Drive { get; private set; }

    protected void AwaitSpawn()
    {
        // A frame passes before the flag is first read, so a spawn that begins in it is still
        // awaited.
        do GameLoop.Advance();
        while (Drive.Manager.SpawnInProgress);
    }

    protected static void Press(Key key)
    {
        Input.SendKey(key, down: true);
        GameLoop.Advance();
        Input.SendKey(key, down: false);
        GameLoop.Advance();
    }

    protected static void Touch(Node node, PointerAction action, int finger = 0)
    {
        Input.SendPointer(new PointerInput(finger, action, node.PointToWorld(new Vector3(node.Rect().Local.Center, 0f)).XY));
        GameLoop.Advance();
    }

    protected static void Tap(Node node)
    {
        Touch(node, PointerAction.Down);
        Touch(node, PointerAction.Up);
    }
}
