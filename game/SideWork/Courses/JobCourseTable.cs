namespace Vantor.Story;

public enum JobCourseMode { RoundTrip, OneWay }

public enum JobCourseKind { PartsDelivery, CarPickup, CarDelivery }

/// <summary>One job that can be driven: its road, its two places and the course that a run of it sets out.</summary>
public sealed class JobCourse
{
    public string courseId;
    public TrackDefinition track;
    public JobCourseMode mode;
    public JobCourseKind kind;
    public Template coursePrefab;    // a car delivery needs none
    public string placeA;
    public string placeB;
    public bool allowDrops;    // a house by the road may stand in for the far place

    public string CourseId => courseId;
    public TrackDefinition Track => track;
    public JobCourseMode Mode => mode;
    public JobCourseKind Kind => kind;
    public PartsRunCourse? CoursePrefab => coursePrefab?.Root.Get<PartsRunCourse>();
    public string PlaceA => placeA;
    public string PlaceB => placeB;
    public bool AllowDrops => allowDrops;
    public bool IsOneWay => mode == JobCourseMode.OneWay;

    /// <summary>False for a car delivery, which carries nothing.</summary>
    public bool TryPayloadKind(out WorkshopJobKind payload)
    {
        payload = kind == JobCourseKind.CarPickup ? WorkshopJobKind.RoadsideRecovery : WorkshopJobKind.PartsCollection;
        return kind != JobCourseKind.CarDelivery;
    }
}

/// <summary>All the jobs that the workshop and the board can send the player on.</summary>
public sealed class JobCourseTable : Asset
{
    public const string ResourcePath = "PartsRun/JobCourseTable";
    public const string VuzezadPartsRun = "vuzezad.parts_run";
    public const string VuzezadCollect = "vuzezad.collect";

    static readonly KeptAsset<JobCourseTable> Kept = new(ResourcePath);

    public JobCourse[] courses = [];

    public static JobCourseTable? Instance => Kept.Load();

    public int Count => courses?.Length ?? 0;

    public static bool TryResolve(string? courseId, [NotNullWhen(true)] out JobCourse? course)
    {
        course = null;
        return Instance?.TryFind(courseId, out course) == true;
    }

    public JobCourse At(int index) => courses[index];

    public bool TryFind(string? courseId, [NotNullWhen(true)] out JobCourse? course) => (course = Ids.FirstWith(courses, courseId, row => row.courseId)) != null;
}
