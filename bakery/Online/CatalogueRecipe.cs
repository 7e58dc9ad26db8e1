/*
 * Gathers the game's registries and the reset list from the job's text into one Catalogue and
 * writes it as JSON. Build reloads the registry and keeps the tracks that have a baked centreline;
 * roads, boards, daily courses and ranked routes come from that list. CourseOf turns a board's
 * record key into a stretch of road, measured by Metres, and ReadResets parses the text line by
 * line and reports bad lines to the job.
 */
using System.Text;
using Vantor.App;
using Vantor.Online;
using Vantor.Race;
using Vantor.Story;

namespace Vantor.Bakery.Online;

/// <summary>Writes down what a server must know of the game: courses, cars, badges, prizes, rivals, and the list of board resets.</summary>
public sealed class CatalogueRecipe : ContentRecipe
{
    static readonly string[] Ingredients = ["Tracks", "Levels", "Cars", "Badges", "Ranked", "Monetization"];

    public override string Ending => ".resets";
    public override string[] Code => ["bakery/Online", "wire/Catalogue.cs", "game/Economy/Balance", "game/Race/Records/RecordKey.cs",
        "game/Race/Drift/Scoring/DriftCompetitionScorer.cs", "game/Race/Drift/Zones/DriftBattleZones.cs"];

    /// <summary>After the levels, which give the tracks their lengths.</summary>
    public override int Stage => 4;

    public override void Build(ContentJob job)
    {
        // The reload comes before the first read of the registry, so that the lengths left by the
        // earlier stage are measured.
        foreach (string folder in Ingredients) job.DependOn(folder);
        ContentRegistry.Reload();
        TrackDefinition[] tracks = [.. ContentRegistry.Tracks.Where(track => track.HasBakedCenterline)];
        // Daily courses and ranked routes use this subset; a track that isn't a loop appears only
        // in roads and boards.
        TrackDefinition[] loops = Array.FindAll(tracks, track => track.IsClosedLoop);
        EconomySpec.DailyLoop daily = EconomyFormulas.Spec.daily;
        // Direction is the outer loop of dailyCourses: with 3 loops, entries 0 to 2 run forward
        // and 3 to 5 reversed. Distinct comes before ToDictionary, which throws on a repeated key.
        var catalogue = new Catalogue
        {
            roads = tracks.ToDictionary(track => track.Id, track => MiddleOf(track).ToArray()),
            boards = tracks.SelectMany(RecordKey.Variants).Distinct().ToDictionary(key => key, CourseOf),
            driftPointsPerMetre =
                DriftBattleZones.MultiplierFor(DriftBattleZones.Bonus.Length - 1) * DriftCompetitionScorer.MostPointsPerMetre,
            cars = [.. ContentRegistry.Cars.Select(car => car.Id)],
            badges = [.. BadgeCatalog.All.Select(badge => new Catalogue.Badge(badge.Code, badge.Proof == BadgeProof.Phone))],
            dailyCourses =
            [
                .. from reversed in new[] { false, true }
                   from loop in loops
                   select new Catalogue.DailyCourse(loop.Id, reversed, $"{loop.DefaultWeather}".ToLowerInvariant(), Metres(loop, null)),
            ],
            dailyFinishSilver = daily.DailyRaceFirstRun,
            dailyPrizes =
            [
                .. daily.DailyRacePlacement.OrderBy(prize => prize.TopPercent)
                    .Select(prize => new Catalogue.DailyPrize(prize.TopPercent, prize.Silver, prize.TripleSpins, prize.Superspins)),
            ],
            rankedRoutes = loops.ToDictionary(loop => loop.Id, loop => Metres(loop, null)),
            rivals = [.. RankedBotIdentityLibrary.Load().Identities.Select(bot => new Catalogue.Rival(bot.key, bot.displayName, bot.elo))],
            resets = [.. ReadResets(job)],
        };
        job.WriteFile(Catalogue.BuiltFile, Encoding.UTF8.GetBytes(WireJson.Write(catalogue)));
    }

    /// <summary>To the decimetre.</summary>
    static IEnumerable<float> MiddleOf(TrackDefinition track) =>
        from point in track.RacedCenterline from number in new[] { point.X, point.Y, point.Z } select MathF.Round(number, 1);

    static Catalogue.Course CourseOf(string key)
    {
        RecordKey.TryResolve(key, out TrackDefinition track, out TrackStageDefinition stage);
        float metres = Metres(track, stage);
        if (stage == null) return new(track.Id, null, metres);
        float start = RaceCycle.CenterlineMetres(track, 0, stage.CenterlineStart);
        // A reversed stage starts at its far end and runs back: start 1200 and length 800 give
        // 2000 and -800.
        return RecordKey.IsReversed(key) ? new(track.Id, start + metres, -metres) : new(track.Id, start, metres);
    }

    static float Metres(TrackDefinition track, TrackStageDefinition stage) =>
        stage == null ? RaceCycle.CourseMetres(track) : RaceCycle.StageMetres(track, stage.Id);

    static IEnumerable<Catalogue.BoardReset> ReadResets(ContentJob job)
    {
        foreach ((int index, string line) in job.Text.Split('\n').Index())
        {
            // Trimming also removes the carriage return of a Windows line end, so a blank or
            // comment-only line yields no words.
            string[] words = line.Split('#')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (words.Length == 0) continue;
            // Exactly four words pass; a fifth is a fault, as is a day in another form.
            if (words is not [var key, ("times" or "drifts" or "both") and var boards, var date, var version]
                || !DateOnly.TryParseExact(date, "yyyy-MM-dd", out DateOnly day))
            {
                job.Fault(index + 1, "Expected a record key, times, drifts or both, a day and a version.");
                continue;
            }
            // Midnight UTC, so the time zone of the building machine doesn't move the reset.
            long at = new DateTimeOffset(day, TimeOnly.MinValue, TimeSpan.Zero).ToUnixTimeSeconds();
            // The kind of board that isn't named gets 0; "both" gives the two the same moment.
            yield return new(key, boards == "drifts" ? 0 : at, boards == "times" ? 0 : at, ClientBuild.Parse(version));
        }
    }
}
