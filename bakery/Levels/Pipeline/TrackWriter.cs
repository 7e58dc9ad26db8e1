namespace Vantor.Bakery.Levels;

/// <summary>Completes an authored track with what only its level knows: the centre line, the garage and where the stages lie.</summary>
public static class TrackWriter
{
    public const string Folder = "Tracks";

    /// <param name="json">The authored track; none when its file is missing.</param>
    /// <returns>None when the track cannot be made; the reasons are among the source's faults.</returns>
    public static TrackDefinition Write(LevelSource source, LevelLayout layout, string json)
    {
        string file = FileOf(source);
        if (json == null)
        {
            source.Fault(source.TrackLine, $"there is no track \"{source.TrackId}\"", $"add content/{file}");
            return null;
        }

        TrackDefinition track = Definitions.Fill(new TrackDefinition(), json, file);
        if (track.levelKey != source.Key)
            source.Fault(source.TrackLine, $"{file} is raced on the level \"{track.levelKey}\"", $"set its levelKey to \"{source.Key}\"");
        foreach (TrackStageDefinition unplaced in track.stages.Where(stage => !source.Stages.Exists(placed => placed.Id == stage.id)))
            source.Fault(source.TrackLine, $"the stage \"{unplaced.id}\" lies nowhere",
                $"add a line like: stage {unplaced.id} gate..summit");
        foreach (LevelSource.Stage unknown in source.Stages.Where(placed => !track.stages.Exists(stage => stage.id == placed.Id)))
            source.Fault(unknown.Line, $"{file} has no stage \"{unknown.Id}\"",
                LineWords.Suggest(unknown.Id ?? "", track.stages.Select(stage => stage.id)));
        if (source.Faults.Count > 0) return null;

        Place(track, source, layout);
        return track;
    }

    public static string FileOf(LevelSource source) => $"{Folder}/{source.TrackId}.json";

    // The centre line runs through the control points, so one index serves for both.
    static void Place(TrackDefinition track, LevelSource source, LevelLayout layout)
    {
        float[] points = PathWriter.ControlPoints(layout.Length);
        int IndexOf(RoadPlace place) =>
            place.Metres >= source.Course.Length
                ? points.Length - 1
                : Maths.RoundToInt(layout.Along(place) / PathWriter.ControlPointSpacing);

        track.racedCenterline = [.. points.Select(along => layout.Point(along))];
        track.garageControlPointIndex = source.Garage is { } garage ? IndexOf(garage) : -1;
        foreach (TrackStageDefinition stage in track.stages)
        {
            LevelSource.Stage placed = source.Stages.Find(candidate => candidate.Id == stage.id);
            stage.centerlineStart = stage.startControlPointIndex = IndexOf(placed.Start);
            stage.centerlineEnd = stage.endControlPointIndex = IndexOf(placed.End);
        }
    }
}
