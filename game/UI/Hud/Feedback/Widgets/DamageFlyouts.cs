/*
 * Turns each hit into a label that flies from the place of the impact to the health bar. Spawn
 * works out the loss and starts a label, or adds a scrape to one in flight; Tick flings it
 * outwards, then curves it home, where it calls Land on the bar. The bar therefore lags behind the
 * health kept here, which already counts the hits still in the air. Labels are clones of the
 * template and are used again once they have landed.
 */
using Vantor.Story;

namespace Vantor.UI.Hud;

/// <summary>Flings the cost of a hit out from where it happened, and flies it onto the health bar, which drops as it lands.</summary>
public sealed class DamageFlyouts : Component
{
    const float OutwardLean = 0.55f, FanLean = 0.2f, GrowShare = 0.35f, BirthScale = 0.3f, PeakScale = 1.2f;

    [Authored] Text template;
    [Authored] CarHealthBar bar;
    [Authored] float flingSeconds = 0.32f, homeSeconds = 0.42f, flingDistance = 190f, homeArc = 260f, landScale = 0.55f;
    [Authored] Color scrapeColor = new(1f, 0.6f, 0.16f), hitColor = new(1f, 0.28f, 0.2f);

    readonly List<Flyout> flyouts = [];
    int spawnCount;

    /// <summary>What is left of the car once all that fly have landed.</summary>
    float health = 1f;

    sealed class Flyout(Text text)
    {
        public readonly Text Text = text;
        /// <summary>
        /// Health is what the bar drops to on landing, while Lost is the percentage written on the
        /// label.
        /// </summary>
        public Vector2 Start, FlingEnd;
        public float Age, Health;
        public int Lost;
        public string Word;

        /// <summary>
        /// The node's own active flag is the state, so a hidden label is a free one.
        /// </summary>
        public bool Live { get => Text.Node.Active; set => Text.Node.Active = value; }

        public void Place(Vector2 position, float scale) => (Text.Rect.LocalPosition, Text.Node.LocalScale) = (position, new(scale));
    }

    UiRect Layer => Node.Rect();

    /// <summary>
    /// The limits belong to the upper word: 0.35 is a DENT and 0.7 a CRASH.
    /// </summary>
    public static string Word(in CarDamageEvent hit) =>
        hit.Scrape ? "SCRAPE" : hit.Severity01 switch { < 0.35f => "SCUFF", < 0.7f => "DENT", _ => "CRASH" };

    public void Spawn(in CarDamageEvent hit)
    {
        // As much as the bar's own figure is about to drop.
        int lost = CarHealthBar.Percent(health) - CarHealthBar.Percent(hit.Health01After);
        // Must follow the subtraction, which needs the old value. Percentages round up, so a fall
        // from 0.995 to 0.75 is written as 100 - 75 = 25.
        health = hit.Health01After;
        if (ProjectToLayer(Layer, hit.WorldPoint) is not { } start)
        {
            // A point behind the camera or off the screen has nowhere to start, so the bar drops
            // at once. Labels still in flight then land with a higher health, which Land ignores.
            bar.Land(hit.Health01After);
            return;
        }
        // A long scrape, and the hit that it began with, are one number that grows until it lands, not a heap of small ones.
        if (hit.Scrape && flyouts.Where(static flyout => flyout.Live).MinBy(static flyout => flyout.Age) is { } grown)
        {
            // Joins the youngest label in flight. Its age, word and colour stay, so it lands on
            // time and still names the hit that began it.
            grown.Lost += lost;
            grown.Health = hit.Health01After;
            Write(grown);
            return;
        }
        // Leans away from the middle, by 0.75 or 0.35 in turn, so that hits in the same spot
        // spread out.
        float lean = Maths.Sign(start.X - Layer.Local.Center.X) * OutwardLean + (spawnCount++ % 2 == 0 ? FanLean : -FanLean);
        Flyout flyout = Take();
        (flyout.Start, flyout.FlingEnd) = (start, start + new Vector2(lean, 1f).Normalized() * flingDistance);
        (flyout.Age, flyout.Health, flyout.Live) = (0f, hit.Health01After, true);
        (flyout.Lost, flyout.Word) = (lost, Word(hit));
        Write(flyout);
        flyout.Text.Tint = hit.Scrape ? scrapeColor : hitColor;
        flyout.Text.Node.SiblingIndex = Node.ChildCount - 1;
        flyout.Place(start, 1f);
    }

    public void Tick(float deltaTime)
    {
        foreach (Flyout flyout in flyouts)
        {
            if (!flyout.Live) continue;
            flyout.Age += deltaTime;
            // With the default times the fling lasts 0.32 seconds and the way home another 0.42.
            if (flyout.Age < flingSeconds) Fling(flyout, flyout.Age / flingSeconds);
            else FlyHome(flyout, (flyout.Age - flingSeconds) / homeSeconds);
        }
    }

    /// <summary>Where on a layer a place in the world is seen.</summary>
    public static Vector2? ProjectToLayer(UiRect layer, Vector3 point) =>
        Camera.Main is { } camera && camera.WorldToScreen(point) is { Z: > 0f } seen && camera.PixelRect.Contains(seen.XY)
            ? layer.ScreenToLocal(seen.XY)
            : null;

    public void Clear()
    {
        // Labels in flight vanish without landing, so the bar has to be reset by the caller.
        health = 1f;
        flyouts.ForEach(static flyout => flyout.Live = false);
    }

    /// <summary>
    /// A hit too small to change the rounded figure still reads -1%, while Lost keeps its 0 and
    /// later scrapes add up correctly.
    /// </summary>
    static void Write(Flyout flyout) => flyout.Text.Value = $"<size=55%>{flyout.Word}</size>\n-{Math.Max(1, flyout.Lost)}%";

    /// <summary>
    /// Grows from 0.3 to 1.2 in the first 35% of the fling, then shrinks to 1, the scale at which
    /// FlyHome takes over.
    /// </summary>
    static void Fling(Flyout flyout, float t) => flyout.Place(
        Vector2.Lerp(flyout.Start, flyout.FlingEnd, Easing.OutQuad(t)),
        t < GrowShare ? Maths.Lerp(BirthScale, PeakScale, t / GrowShare) : Maths.Remap(t, GrowShare, 1f, PeakScale, 1f));

    void FlyHome(Flyout flyout, float share)
    {
        if (share >= 1f)
        {
            flyout.Live = false;
            bar.Land(flyout.Health);
            return;
        }
        float t = Easing.InQuad(share);
        // Looked up every frame, because the tip of the fill moves when another label lands.
        Vector2 target = Layer.ScreenToLocal(bar.ImpactPoint);
        // The middle point of a quadratic curve, raised by 260. The path itself passes 130 above
        // the straight line at t = 0.5.
        Vector2 control = (target + flyout.FlingEnd) / 2f + Vector2.Up * homeArc;
        Vector2 position = Vector2.Lerp(Vector2.Lerp(flyout.FlingEnd, control, t), Vector2.Lerp(control, target, t), t);
        flyout.Place(position, Maths.Lerp(1f, landScale, t));
    }

    Flyout Take()
    {
        // A new clone is made only when all the others are in flight. The caller has to set every
        // field and make it live.
        if (flyouts.Find(static flyout => !flyout.Live) is { } idle) return idle;
        Node copy = template.Node.Clone(Node);
        copy.Name = $"{template.Node.Name}_{flyouts.Count}";
        flyouts.Add(new Flyout(copy.Get<Text>()!));
        return flyouts[^1];
    }
}
