/*
 * Steps the game through a talk by key presses: HearOut repeats Press, which advances the loop
 * twice, until DialoguePlayer stops or 1000 presses have failed to end it.
 */
using Vantor.Story.Dialogue;

namespace Vantor.Tests;

static class Conversation
{
    /// <summary>Presses on until nobody speaks any more.</summary>
    public static void HearOut()
    {
        for (int presses = 0; presses < 1000 && DialoguePlayer.IsPlaying; presses++) Press();
        Assert.False(DialoguePlayer.IsPlaying);
    }

    public static void Press(Key key = Key.Enter)
    {
        GameLoop.Advance(0.1f);
        Input.SendKey(key, down: true);
        GameLoop.Advance();
        Input.SendKey(key, down: false);
    }
}
