using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.App;

/// <summary>What the command line asks of a start through the boot scene.</summary>
public sealed class Launch
{
    static Launch() => GameLoop.Resetting += () => Current = new Launch(new Arguments());

    /// <exception cref="UsageException">It names a screen or a save that does not exist.</exception>
    public Launch(Arguments arguments)
    {
        Arguments = arguments;
        Save = arguments.Get<string?>("save", null);
        if (Save != null && !PreparedSaves.Names.Contains(Save))
            throw new UsageException($"There is no save \"{Save}\". Choose from: {string.Join(", ", PreparedSaves.Names)}.");
        if (arguments.Get<string?>("screen", null) is not { } name) return;
        Screen = MenuClasses.FindScreen(name) ?? throw new UsageException(
            $"There is no screen \"{name}\". Choose from: {string.Join(", ", MenuClasses.Screens.Select(ScreenPrefabs.NameFor))}.");
    }

    public static Launch Current { get; private set; } = new(new Arguments());

    public Arguments Arguments { get; }

    /// <summary>The screen to open in place of the title.</summary>
    public Type? Screen { get; }

    /// <summary>The name of the prepared save to play on.</summary>
    public string? Save { get; }

    /// <summary>Such a start must be given an empty persistent folder, never the player's own.</summary>
    public bool NeedsScratchFolder => Screen != null || Save != null;

    /// <summary>Loads the first scene. It is the step that <see cref="GameStartup.Stages"/> runs.</summary>
    public void Boot()
    {
        Current = this;
        ComingSoonNotice.Held = !Arguments.Has("open-held");
        if (Save != null) PreparedSaves.Apply(Save);

        // Whoever opens one screen wants to see it, not the note for a first visit.
        if (Screen != null && !Arguments.Has("notes")) ContextualTutorialService.MarkCompleted(ContextualTutorialService.AllIds);
        Scenes.Load(StartupSceneGate.BootSceneName);
    }
}
