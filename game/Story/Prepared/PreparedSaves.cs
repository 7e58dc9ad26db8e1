namespace Vantor.Story;

/// <summary>Careers at known points, for the makers' tools and tests. Each is played through the real rules.</summary>
public static class PreparedSaves
{
    public const string New = "new";

    /// <summary>Vurov is beaten, the driver has a name and the menus are open.</summary>
    public const string PrologueDone = "prologue-done";

    /// <summary>Fourteen stars and a Stage II car, with the second sprint to come.</summary>
    public const string Mid = "mid";

    /// <summary>The season is over, and side work has paid for more cars and a full storage.</summary>
    public const string Late = "late";

    public static readonly IReadOnlyList<string> Names = [New, PrologueDone, Mid, Late];

    /// <summary>Plays the current save, which must be a fresh one, up to the named point. False for an unknown name.</summary>
    public static bool Apply(string name)
    {
        if (name is not (PrologueDone or Mid or Late)) return name == New;
        if (StorySave.HasProfile) throw new InvalidOperationException($"The save \"{name}\" can only be played from a fresh one.");

        // One transaction writes the save once, not after every step.
        SaveCoordinator.Transact(SaveReason.Debug, () =>
        {
            foreach (var step in SeasonWalk.Steps())
            {
                step.Play();
                if (step.Save == name) break;
            }
            if (name == Late) Shopper.FillGarage();
            SeasonPlayer.OpenMap();
            ContextualTutorialService.MarkCompleted(ContextualTutorialService.AllIds.Except(NotesToCome(name)));
        });
        StoryRaceContext.Begin(null);
        return true;
    }

    static string[] NotesToCome(string name) =>
        name switch { PrologueDone => ["first_tune_up", "stage_two", "stage_three", "season_over"], Mid => ["stage_three", "season_over"], _ => [] };
}
