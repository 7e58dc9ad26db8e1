/*
 * Boots the game on a screen, starts the conversation and presses Enter until the wanted line
 * stands complete, then takes the picture and prints the faults that ScreenCheck finds. Without an
 * "@" the first line is taken.
 */
using Vantor.Story.Dialogue;

namespace Vantor.Tools;

/// <summary>One line of a conversation, counted from 1, over a screen of the real game (--screen NAME); line 0 is what it opens on.</summary>
public sealed class DialogueSubject : IPictureSubject
{
    public string Name => "dialogue";
    public string Example => "s1.kit.vurov.grid@3 [--screen Garage]";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        string[] parts = what.Split('@');
        var player = ScriptedPlayer.Boot(arguments.With("screen", arguments.Get("screen", "Sample")));
        DialoguePlayer.Play(parts[0]);
        int line = parts.Length > 1 ? int.Parse(parts[1]) : 1;
        if (line == 0) return player.Wait(1.2f).Picture();
        // A conversation with an opening needs one Enter more before its first line.
        if (DialoguePlayer.Current.Opening.Length > 0) player.Wait(0.1f).Press(Key.Enter);
        for (; line > 1; line--)
            player.Wait(0.1f).Press(Key.Enter).Wait(0.1f).Press(Key.Enter);
        Texture picture = player.Wait(0.1f).Press(Key.Enter).Wait(1f).Picture();
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
        return picture;
    }
}
