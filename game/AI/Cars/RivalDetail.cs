using Vantor.App;
using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.AI;

/// <summary>Shows an opponent's car in a version that its distance deserves, and that a crowded road can afford.</summary>
public sealed class RivalDetail : Component
{
    const float FarMetres = 80f;

    /// <summary>
    /// For each finer version that it is seen in, a car counts as so many metres nearer. Otherwise it would flicker between two, since frames are
    /// uneven and the lens is one behind.
    /// </summary>
    const float Loyalty = 3f;

    /// <summary>Without a graphics card, only so many of a large field are seen in more than their coarsest version; on a weak device none.</summary>
    const int SoftwareCloseUps = 2, SmallestSparseField = 2;

    /// <summary>
    /// As many stand beside the player in the results, and then nothing else moves. They are also the career's largest field: there nobody
    /// changes before the lens as one rival passes another.
    /// </summary>
    const int SmallFieldCloseUps = 3;

    /// <summary>A car that stands in a scene with many others is drawn in its coarsest version from here on.</summary>
    const float CrowdFarMetres = 36f;

    CarDetail? detail;

    /// <summary>Farther cars have no numbers, letters or small lamps. A graphics card draws those until nobody sees them go.</summary>
    static float NearMetres => Graphics.IsSoftware ? 22f : 45f;

    /// <summary>It stands in a scene with many others. Without a graphics card they are drawn coarser, though their plates can be read.</summary>
    public bool IsInCrowd { get; set; }

    /// <summary>It fills the picture while the grid is introduced, and would show bare panels there.</summary>
    bool IsIntroduced => GameManager.Instance is { IntroCinematicActive: true, IntroFocusCar: { } car } && car.Node == Node;

    protected override void OnCreate() => detail = Node.Get<CarDetail>();

    protected override void OnFrame()
    {
        if (detail == null || Camera.Main is not { } camera) return;
        Vector3 eye = camera.Node.Position;
        float distance = Away(detail, eye) / camera.Zoom;
        IReadOnlyList<BotDriver> field = RaceSession.Instance?.Bots ?? [];
        bool isSparse = GraphicsProfileController.Current.World.IsSparse;
        bool isStaged = GameManager.Instance is { CurrentState: GameState.Finished };
        int closeUps = isStaged || field.Count <= SmallFieldCloseUps ? SmallFieldCloseUps : SoftwareCloseUps;
        float lettersEnd = detail.CoarsestLettered == CarDetailLevel.Far ? NearMetres + Loyalty : NearMetres;
        detail.CoarsestLettered = distance < lettersEnd ? CarDetailLevel.Far
            : isStaged || (Graphics.IsSoftware && IsInCrowd) ? CarDetailLevel.Middle
            : CarDetailLevel.Race;
        if (IsIntroduced) detail.Level = CarDetailLevel.Race;
        else if (Graphics.IsSoftware && IsInCrowd)
            detail.Level = distance < CrowdFarMetres ? CarDetailLevel.Middle : CarDetailLevel.Far;
        else if (Graphics.IsSoftware && isSparse && field.Count >= SmallestSparseField)
            detail.Level = CarDetailLevel.Far;
        else if (Graphics.IsSoftware && field.Count > SoftwareCloseUps)
            detail.Level = distance < FarMetres && CountNearer(field, eye, distance) < closeUps ? CarDetailLevel.Middle : CarDetailLevel.Far;
        else
            detail.Level = LevelFor(detail, camera);
    }

    /// <summary>What it deserves by its size in the picture alone.</summary>
    public static CarDetailLevel LevelFor(CarDetail car, Camera camera)
    {
        float distance = Away(car, camera.Node.Position) / camera.Zoom;
        return distance < NearMetres ? CarDetailLevel.Race : distance < FarMetres ? CarDetailLevel.Middle : CarDetailLevel.Far;
    }

    static int CountNearer(IReadOnlyList<BotDriver> field, Vector3 eye, float distance)
    {
        int count = 0;
        for (int i = 0; i < field.Count; i++)
            if (field[i].IsRunning && field[i].Node.Get<CarDetail>() is { } other && Away(other, eye) < distance) count++;
        return count;
    }

    static float Away(CarDetail car, Vector3 eye) =>
        Vector3.Distance(eye, car.Node.Position) - Loyalty * (CarDetailLevel.Far - car.Level);
}
