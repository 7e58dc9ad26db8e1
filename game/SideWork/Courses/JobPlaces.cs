namespace Vantor.Story;

/// <summary>How a place opens onto the road.</summary>
public enum JobMouth { Branch, Lot, Kerb }

/// <summary>
/// A place where a car stands off the road. Stations are metres along the road as it was authored, a side is +1 for its right and
/// -1 for its left, and positions and yaws (degrees) are in the road's own frame.
/// </summary>
public sealed class JobPlace
{
    public const int MaxBranchPoints = 32;

    public string id;
    public string label;
    public JobMouth mouth;
    public float rawStation;
    public int side;
    public float mouthStation;    // where its access meets the road
    public Vector3[] branchPoints = [];    // from the mouth in to the parked spot
    public Vector3 parkedPosition;
    public float parkedYaw;
    public Vector3 departurePosition;
    public float departureYaw;
    public Vector3 cameraPosition;
    public Vector3 cameraTarget;
    public string stageId;    // empty: any stage
}

/// <summary>A stop at a house by the road, where a delivery may end.</summary>
public sealed class JobDrop
{
    public string id;
    public string houseId;
    public float rawStation;
    public int side;
    public float stopStation;
    public float stopLateral;    // metres to the right of the centre line
    public Vector3 cameraPosition;
    public Vector3 cameraTarget;
    public string stageId;
}

/// <summary>The places and drops of one road, as its level's bake wrote them.</summary>
public sealed class JobPlaces : Asset
{
    public const string LevelResourcePrefix = "GeneratedLevels/JobPlaces_";

    public string trackId;
    public float loopLength;    // 0: legs do not wrap
    public string bakeStamp;
    public float[] stageStarts = [];
    public JobPlace[] places = [];
    public JobDrop[] drops = [];

    public string TrackId => trackId;
    public float LoopLength => loopLength;
    public string BakeStamp => bakeStamp;
    public int StageStartCount => stageStarts?.Length ?? 0;
    public int PlaceCount => places?.Length ?? 0;
    public int DropCount => drops?.Length ?? 0;

    public static JobPlaces? Load(string? trackId) =>
        string.IsNullOrEmpty(trackId) ? null : Assets.Load<JobPlaces>(LevelResourcePrefix + trackId);

    public float StageStartAt(int index) => stageStarts[index];

    public JobPlace PlaceAt(int index) => places[index];

    public JobDrop DropAt(int index) => drops[index];

    public bool TryPlace(string? id, [NotNullWhen(true)] out JobPlace? place) => (place = Ids.FirstWith(places, id, entry => entry.id)) != null;

    public bool TryDrop(string id, [NotNullWhen(true)] out JobDrop? drop) => (drop = Ids.FirstWith(drops, id, entry => entry.id)) != null;
}
