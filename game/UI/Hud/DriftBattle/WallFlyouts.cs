/*
 * Keeps a fixed ring of labels that Spawn takes in turn, so when more are wanted than there are,
 * the oldest is used again. The owner has to call Tick, which counts each label's time down and
 * lets Pose derive place, size and alpha from what is left.
 */
namespace Vantor.UI.Hud;

/// <summary>The price of a wall, rising from where the car touched it.</summary>
public sealed class WallFlyouts : Component
{
    const float StartBelowMiddle = 0.1f, EdgeRoom = 30f;

    [Authored] Text[] labels = [];
    [Authored] float seconds = 0.8f, rise = 120f, pop = 1.5f, margin = 140f;

    /// <summary>
    /// Seconds left for each label; zero or less means idle, and Tick passes it by.
    /// </summary>
    float[] left;
    Vector2[] starts;
    int next;

    UiRect Layer => Node.Rect();

    public void Spawn(string text, Vector3 worldPoint)
    {
        Rect area = Layer.Local;
        Vector2 start = DamageFlyouts.ProjectToLayer(Layer, worldPoint) ?? area.Center - new Vector2(0f, StartBelowMiddle * area.Height);
        (left[next], labels[next].Value, labels[next].Tint) = (seconds, text, DriftBattleHud.PenaltyColor);
        // Half the width at its largest, plus room: 200 wide at pop 1.5 gives 180. The text must
        // be set before it is measured.
        float reach = pop / 2f * labels[next].PreferredWidth + EdgeRoom;
        // The top limit also leaves out the rise, so the label ends its way inside the margin.
        starts[next] = new Vector2(
            Maths.Clamp(start.X, area.XMin + reach, area.XMax - reach),
            Maths.Clamp(start.Y, area.YMin + margin, area.YMax - margin - rise));
        (labels[next].Node.Active, labels[next].Node.SiblingIndex) = (true, Node.ChildCount - 1);
        Pose(next);
        next = (next + 1) % labels.Length;
    }

    public void Tick(float dt)
    {
        for (int i = 0; i < labels.Length; i++)
        {
            if (left[i] <= 0f) continue;
            left[i] -= dt;
            if (left[i] > 0f) Pose(i);
            else labels[i].Node.Active = false;
        }
    }

    public void Clear()
    {
        Array.Clear(left);
        foreach (Text label in labels) label.Node.Active = false;
    }

    protected override void OnCreate() => (left, starts) = (new float[labels.Length], new Vector2[labels.Length]);

    void Pose(int index)
    {
        float t = 1f - left[index] / seconds;
        Text label = labels[index];
        label.Rect.LocalPosition = starts[index] + new Vector2(0f, Easing.OutQuad(t) * rise);
        label.Node.LocalScale = new Vector3(Maths.Lerp(pop, 1f, 5f * t));
        label.Alpha = Maths.Clamp01(2f - 2f * t);
    }
}
