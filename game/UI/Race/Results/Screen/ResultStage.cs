using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using Vantor.Vehicle;
using static Vantor.UI.Race.RevealTimes;

namespace Vantor.UI.Race;

/// <summary>The field behind the results: parked, named, and with the light on its winner.</summary>
public sealed class ResultStage : Component
{
    const float TagGap = 14f, TagSeparationY = 68f, TagHeadroom = 92f, SteepView = -0.33f, RightOfMiddle = 0.575f;
    const float YardLampAside = 3.5f, YardLampHeight = 3.5f, YardLampRange = 14f, YardLampStrength = 4f, YardLampSeconds = 0.6f;

    static readonly Color YardLampColor = new(0.82f, 0.93f, 1f);

    [Authored] UiRect tagLayer, deltaGroup, resultRow, worstCornerGroup, gateChip;
    [Authored] FinishTag tagTemplate;
    [Authored] Color youColor = new(0.357f, 0.847f, 1f), rivalColor = new(0.561f, 0.49f, 1f), hotColor = new(1f, 0.36f, 0.54f);
    [Authored] Color winnerLightColor = new(0.3f, 1f, 0.45f), wreckLightColor = new(1f, 0.54f, 0.36f);

    readonly List<FinishTag> tags = [], shownTags = [];
    readonly List<CarVisuals> dimmed = [];
    readonly List<StagePose> markPoses = [];
    FinishSpotlight spotlight;
    FakeLightPoint yardLamp;
    ChaseCameraController? chaseCamera;
    float revealedAt, yardLight;
    bool tagsPlaced;

    public Color YouColor => youColor;
    public FinishSpotlight? Spotlight => spotlight.OrNull();
    public float TagsAlpha { get; set; }

    /// <summary>In some bends the nearest car of a pack stands where the links to replay and details are.</summary>
    public bool NearestIsRight { get; private set; }

    /// <summary>It stays while the next screen shows.</summary>
    public bool HoldStage { get; set; }

    protected override int Order => HookOrder.AfterCameras;

    Camera? View => chaseCamera.OrNull()?.Node.Get<Camera>() ?? Camera.Main;

    public static bool EndedParked => StoryRaceContext.Active is { IsWorkshopJob: true } || CarDeliveryEnds.Instance is { EndedParked: true };

    public static bool LitChanged(PostRaceResult before, PostRaceResult after)
    {
        static (bool, bool, Node?) Look(StagedCar member) => (member.Lit, member.Wrecked, member.Root);
        return before == null || !before.Cast.Select(Look).SequenceEqual(after.Cast.Select(Look));
    }

    public void Bind()
    {
        tagTemplate.Node.Active = false;
        MakeSpotlight();
    }

    public void Unbind()
    {
        Spotlight?.Node.Destroy();
        RemoveYardLamp();
    }

    public void StageField(PostRaceResult result, bool lightAtOnce)
    {
        ReleaseStage();
        chaseCamera = GameManager.GameplayCamera;
        bool arrives = RaceEndingDirector.Instance is { Coasting: true };
        revealedAt = lightAtOnce && !arrives ? float.NegativeInfinity : Time.UnscaledNow;
        DriftBattlePrototypeController.Instance?.HideGates();
        if (!EndedParked && ParkField(result.Cast, out Vector3 litPoint, out Vector3 litUp))
        {
            LightFirst(result.Cast[0], litPoint, litUp, lightAtOnce);
            DimLosers(result.Cast);
        }
        else if (chaseCamera is { ExternalShot: null }) chaseCamera.BeginFinishLookBack();
        // A lost load leaves the truck on the road, where the lamp would glare on the guardrail.
        if (EndedParked && !result.IsLoss) LightParkedCar(GameManager.Instance?.PlayerCar);
        BuildTags(result.Cast);
    }

    public void ReleaseStage()
    {
        HoldStage = NearestIsRight = false;
        spotlight.OrNull()?.Hide();
        RemoveYardLamp();
        foreach (CarVisuals visuals in dimmed) visuals.OrNull()?.SetHeadlightsOn(true);
        dimmed.Clear();
    }

    public void ReadySpotlight()
    {
        if (spotlight.IsAlive()) Graphics.KeepReady(spotlight.Node.FindAllInChildren<MeshRenderer>());
    }

    /// <summary>Names are placed once cars and camera have moved, or they would trail them by a frame.</summary>
    protected override void OnLateFrame()
    {
        FollowTags();
        if (yardLamp.IsAlive() && yardLight < 1f) BrightenYardLamp();
    }

    bool ParkField(List<StagedCar> cast, out Vector3 litPoint, out Vector3 litUp)
    {
        if (RaceEndingDirector.Instance is { Active: true } ending
            && ending.Compose(cast, markPoses, out Vector3 focus, out float distance, out litPoint, out litUp))
        {
            chaseCamera?.BeginFinishStage(focus, distance, markPoses);
            NearestIsRight = markPoses.Count > 2 && View?.WorldToViewport(markPoses[0].Position).X > RightOfMiddle;
            return true;
        }

        float anchor = GameManager.Instance?.PlayerCar.OrNull()?.RoadDistance ?? 0f;
        if (!FinishStage.Pose((GameManager.Instance?.Track)!, cast, anchor, out focus, out distance, out _, out litPoint, out litUp))
            return false;
        chaseCamera?.BeginFinishStage(focus, distance, cast.Select(member => member.Root!));
        return true;
    }

    void LightFirst(StagedCar first, Vector3 point, Vector3 up, bool atOnce)
    {
        if (!first.Lit && !first.Wrecked) return;
        if (!spotlight.IsAlive()) MakeSpotlight();
        spotlight.Show(point, up, first.Wrecked ? wreckLightColor : winnerLightColor, atOnce);
    }

    // It builds its meshes when it first comes on.
    void MakeSpotlight()
    {
        spotlight = Assets.Load<Template>(FinishSpotlight.TemplatePath)!.Instantiate<FinishSpotlight>()!;
        spotlight.Node.Active = true;
        spotlight.Node.Active = false;
    }

    void DimLosers(List<StagedCar> cast)
    {
        foreach (StagedCar member in cast)
        {
            if (member.Lit || member.Root?.FindInChildren<CarVisuals>() is not { HeadlightsOn: true } visuals) continue;
            visuals.SetHeadlightsOn(false);
            dimmed.Add(visuals);
        }
    }

    void LightParkedCar(CarController_V2? car)
    {
        if (!TrackConditionApplier.Current.LightsOn || !car.IsAlive() || !chaseCamera.IsAlive()) return;
        yardLamp = new Node("YardLamp").Add<FakeLightPoint>();
        Vector3 towardsCamera = (chaseCamera.Node.Position - car.Node.Position).Flat.NormalizedOr(car.Node.Forward);
        yardLamp.Node.Position = car.Node.Position + YardLampAside * towardsCamera + YardLampHeight * Vector3.Up;
        yardLight = 0f;
        BrightenYardLamp();
    }

    // The player has seen the dark yard already, and it would light up in one frame. The eye sees the square grow evenly.
    void BrightenYardLamp()
    {
        yardLight = MathF.Min(yardLight + MenuMotion.Step / YardLampSeconds, 1f);
        yardLamp.Configure(YardLampColor.WithAlpha(yardLight * yardLight), YardLampRange, YardLampStrength);
        FakeLightManager.Active?.RebuildCache();
    }

    void RemoveYardLamp()
    {
        if (!yardLamp.IsAlive()) return;
        yardLamp.Node.Active = false;
        yardLamp.Node.Destroy();
        FakeLightManager.Active?.RebuildCache();
    }

    void BuildTags(List<StagedCar> cast)
    {
        tagsPlaced = false;
        int count = cast.Count > 1 ? cast.Count : 0;
        while (tags.Count < count) tags.Add(tagTemplate.Node.Clone(tagLayer.Node).Get<FinishTag>()!);
        for (int i = 0; i < tags.Count; i++)
        {
            tags[i].Node.Active = i < count;
            if (i >= count) continue;
            StagedCar member = cast[i];
            bool rival = member.Role == StageRole.Rival;
            Color accent = member.Wrecked ? hotColor : rival ? rivalColor : youColor;
            tags[i].Bind(member.Root, member.Name, member.Value, accent, valueInAccent: !rival, member.Caught);
        }
    }

    void FollowTags()
    {
        Camera? view = View;

        // Whoever skips the reveal still sees the picture come to rest, and until then the names would change places.
        float alpha = MathF.Min(TagsAlpha, Ramp(Time.UnscaledNow - revealedAt, TagsAt, TagsSeconds));
        if (!tagsPlaced) shownTags.Clear();
        foreach (FinishTag tag in tags)
        {
            if (tag.Node.Active && tag.Follow(view, tagLayer, alpha) && !tagsPlaced) shownTags.Add(tag);
        }

        // The furthest car's name has the least room above it, and on its way down it would name a nearer car.
        if (!tagsPlaced) shownTags.Sort(static (a, b) => b.Depth.CompareTo(a.Depth));

        UiRect lowestFigure = deltaGroup.Node.Active ? deltaGroup : resultRow;
        float ceiling = lowestFigure.BoundsIn(tagLayer).YMin - TagHeadroom;

        // In a wide window or a pack the nearest car reaches down to the winnings, to why the race was lost, or to the event that it opened.
        Rect reasons = worstCornerGroup.BoundsIn(tagLayer);
        float floor = worstCornerGroup.Node.Active ? reasons.YMax : reasons.YMin;
        if (gateChip.Node.Active) floor = gateChip.BoundsIn(tagLayer).Center.Y + gateChip.Height / 2f;    // it pops in larger
        for (int i = 0; i < shownTags.Count; i++)
        {
            FinishTag tag = shownTags[i];
            Vector2 own = tag.Position.WithY(MathF.Min(tag.Position.Y, ceiling));

            // Above its car, the nearest name would lie on the car behind it, and seem to name that: always one of three, and one of two
            // if the camera looks down on them.
            bool inFront = i == shownTags.Count - 1 && (i > 1 || (i == 1 && view!.Node.Forward.Y < SteepView));
            if (inFront) own = tag.Underneath.WithY(MathF.Max(tag.Underneath.Y, floor));
            else if (i > 0) own.X = BesideCar(shownTags[0], tag, neighbour: shownTags.Count > 3 ? shownTags[3 - i] : shownTags[0]);
            if (!tagsPlaced) tag.Place = ChoosePlace(i, own, ceiling);
            tag.Position = PositionAt(tag.Place, i, own);
        }

        // Once in sight they stay side by side as they are, though the picture still moves a little.
        tagsPlaced = alpha > 0f;
    }

    // In the second row a long name would reach over the car behind. It goes the way that leads off its neighbour, too.
    float BesideCar(FinishTag behind, FinishTag tag, FinishTag neighbour)
    {
        float room = tag.Width / 2f + TagGap, reach = (tagLayer.Width - tag.Width) / 2f, x = tag.Position.X;
        return x > (neighbour.Car.Left + neighbour.Car.Right) / 2f
            ? MathF.Max(x, MathF.Min(behind.Car.Right + room, reach))
            : MathF.Min(x, MathF.Max(behind.Car.Left - room, -reach));
    }

    // Of the places beside, above and below the further tags, the free one that is closest to the tag's own car. Aside is better
    // than up, where room soon ends; further down it would lie on a car.
    (int Column, int Row) ChoosePlace(int index, Vector2 own, float ceiling)
    {
        ((int, int) best, float least) = ((-1, -1), float.PositiveInfinity);
        float reach = (tagLayer.Width - shownTags[index].Width) / 2f;
        for (int column = -1; column < 2 * index; column++)
            for (int row = -1; row < 2 * index; row++)
            {
                Vector2 place = PositionAt((column, row), index, own);
                float up = place.Y - own.Y, way = MathF.Abs(place.X - own.X) + (up < 0f ? -12f : 4f) * up;
                if (way < least && place.Y <= ceiling + 0.01f && MathF.Abs(place.X) <= reach + 0.01f && IsFree(index, place))
                    (best, least) = ((column, row), way);
            }
        return best;
    }

    Vector2 PositionAt((int Column, int Row) place, int index, Vector2 own)
    {
        if (place.Column >= 0) own.X = shownTags[place.Column / 2].Position.X + Side(place.Column) * RoomBetween(index, place.Column / 2);
        if (place.Row >= 0) own.Y = shownTags[place.Row / 2].Position.Y + Side(place.Row) * TagSeparationY;
        return own;
    }

    static float Side(int option) => option % 2 == 0 ? 1f : -1f;

    bool IsFree(int index, Vector2 place)
    {
        for (int further = 0; further < index; further++)
        {
            Vector2 apart = Vector2.Abs(place - shownTags[further].Position);
            if (apart.X < RoomBetween(index, further) - 0.01f && apart.Y < TagSeparationY - 0.01f) return false;
        }
        return true;
    }

    float RoomBetween(int tag, int further) => (shownTags[tag].Width + shownTags[further].Width) / 2f + TagGap;
}
