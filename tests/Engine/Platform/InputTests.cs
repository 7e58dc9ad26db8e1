/*
 * Feeds raw events in through the Send methods and checks what the game reads from Input. Presses
 * count for the current frame, and GameLoop.Advance begins the next.
 */
namespace Vantor.Engine.Tests;

public sealed class InputTests : SceneTest
{
    [Fact]
    public void ATapShorterThanAFrameCountsOnce()
    {
        Input.SendKey(Key.Space, down: true);
        Input.SendKey(Key.Space, down: false);
        // The press is kept apart from the held state, so a release in the same frame does not
        // wipe it out.
        Assert.Equal((true, false), (Input.WasPressed(Key.Space), Input.IsDown(Key.Space)));
        GameLoop.Advance();
        Assert.False(Input.WasPressed(Key.Space));
    }

    [Fact]
    public void LosingTheFocusLetsGoOfEverything()
    {
        Input.SendKey(Key.Left, down: true);
        Input.SendAxis(PadAxis.LeftX, 1);
        Input.SendPointer(new PointerInput(4, PointerAction.Down, Vector2.One));
        GameLoop.Advance();
        Input.ReleaseAll();
        Assert.Equal((false, 0f, 0), (Input.IsDown(Key.Left), Input.Axis(PadAxis.LeftX), Input.Fingers.Length));
        // The finger ends with Cancel at its last place, not with a lift that could pass for a
        // tap.
        Assert.Equal([new PointerInput(4, PointerAction.Cancel, Vector2.One)], Input.Pointers.ToArray());
    }

    [Fact]
    public void WhoTurnsDownTheVolumeOrChangesTheWindowHasNotPressedAnyKey()
    {
        // These keys and the guide button serve the system, so they neither count as a press nor
        // change the last device.
        foreach (Key key in new[] { Key.VolumeDown, Key.LeftAlt, Key.LeftSystem }) Input.SendKey(key, down: true);
        Input.SendButton(PadButton.Guide, down: true);
        Assert.Equal((false, InputDevice.Pointer), (Input.WasAnythingPressed, Input.LastDevice));
        Input.SendKey(Key.LeftShift, down: true);
        Assert.True(Input.WasAnythingPressed);
    }
}
