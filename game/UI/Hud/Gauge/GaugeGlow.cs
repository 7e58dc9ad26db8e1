/*
 * Gives the glows below this node the same settings. Rescan collects them and drops those that a
 * GaugeGlowExclude keeps out, and Apply writes the settings to the rest. The property setters
 * apply at once, whereas the queueing methods only set flags, which OnLateFrame settles once per
 * frame. A GaugeGlowExclude makes the GaugeGlow above it refresh whenever it is enabled, disabled
 * or changed.
 */
namespace Vantor.UI.Hud;

/// <summary>Gives every <see cref="Glow"/> below it one look, so that a whole gauge face is lit from one place.</summary>
public sealed class GaugeGlow : Component
{
    [Authored] Color color = new(0.45f, 0.85f, 1f, 0.7f);
    [Authored] float intensity = 1f;
    [Authored] float size = 16f, spread = 0.3f, offsetDistance, offsetAngle;
    [Authored] bool matchCasterColor, additive = true, inset;
    [Authored] bool glowEnabled = true, autoRescan = true;

    readonly List<Glow> shadows = [];
    /// <summary>
    /// Two separate flags: without scanned, the next Apply collects the glows first; applyPending
    /// makes the next late frame call Apply.
    /// </summary>
    bool scanned, applyPending;

    public int ShadowCount => shadows.Count;
    public int ExcludedCount { get; private set; }

    public Color Color { get => color; set => Retint(ref color, value); }
    public float Intensity { get => intensity; set => Retint(ref intensity, MathF.Max(value, 0f)); }
    public bool GlowEnabled { get => glowEnabled; set => Retint(ref glowEnabled, value); }

    /// <summary>
    /// Switching off gives an alpha of 0 and leaves the glow components in place. An alpha of 0.7
    /// at intensity 2 is held to 1.
    /// </summary>
    public Color ResolveGlowColor() => color.WithAlpha(glowEnabled ? Maths.Clamp01(color.A * intensity) : 0f);

    public void Rescan()
    {
        shadows.Clear();
        Node.CollectInChildren(shadows);
        ExcludedCount = shadows.RemoveAll(IsExcluded);
        scanned = true;
    }

    /// <summary>A glow blurs again only if its shape has changed, so this is cheap when just the colour has.</summary>
    public void Apply()
    {
        if (!scanned) Rescan();
        // Glows may have been destroyed since the last scan, so they are dropped before any is
        // written to.
        shadows.RemoveAll(static shadow => !shadow.IsAlive());
        foreach (Glow shadow in shadows) Push(shadow, ResolveGlowColor());
    }

    public void Refresh()
    {
        Rescan();
        Apply();
    }

    /// <summary>Makes every glow and the graphic behind it afresh.</summary>
    public void Rebuild()
    {
        Refresh();
        foreach (Glow shadow in shadows) shadow.Node.Get<Graphic>()?.MarkMeshDirty();
    }

    public void QueueApply() => applyPending = true;

    public void QueueRefresh() => (scanned, applyPending) = (false, true);

    public bool IsExcluded(Glow shadow)
    {
        // Climbs from the glow up to and including this node. An exclusion on the glow's own node
        // always counts, one higher up only with IncludeChildren.
        for (Node? node = shadow.Node; node != null && node != Node.Parent; node = node.Parent)
            if (node.Get<GaugeGlowExclude>() is { Enabled: true } exclude && (node == shadow.Node || exclude.IncludeChildren)) return true;
        return false;
    }

    protected override void OnEnable()
    {
        Refresh();
        // Applies once more in the late frame, which covers glow settings that were changed in the
        // meantime.
        QueueApply();
    }

    protected override void OnChildrenChanged()
    {
        // Only queued, so many child changes in one frame cost a single scan.
        if (autoRescan) QueueRefresh();
    }

    protected override void OnLateFrame()
    {
        if (applyPending) Apply();
        applyPending = false;
    }

    void Push(Glow shadow, Color glow)
    {
        shadow.Color = glow;
        shadow.MatchCasterColor = matchCasterColor;
        shadow.Additive = additive;
        shadow.Inset = inset;
        shadow.Size = size;
        shadow.Spread = spread;
        shadow.OffsetDistance = offsetDistance;
        shadow.OffsetAngle = offsetAngle;
    }

    /// <summary>
    /// Writes straight into the field behind the property, then updates the known glows without a
    /// new scan.
    /// </summary>
    void Retint<T>(ref T setting, T value)
    {
        setting = value;
        Apply();
    }
}

/// <summary>Keeps the glow on its node, or all below it, out of the <see cref="GaugeGlow"/> above.</summary>
public sealed class GaugeGlowExclude : Component
{
    [Authored] bool includeChildren;

    public bool IncludeChildren
    {
        get => includeChildren;
        set
        {
            includeChildren = value;
            NotifyOwner();
        }
    }

    protected override void OnEnable() => NotifyOwner();

    protected override void OnDisable() => NotifyOwner();

    /// <summary>
    /// Refreshes at once, because the owner's list must be collected anew before an exclusion takes
    /// or loses effect. Without a GaugeGlow above, nothing happens.
    /// </summary>
    void NotifyOwner() => Node?.FindInParents<GaugeGlow>()?.Refresh();
}
