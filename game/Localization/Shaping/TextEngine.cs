/*
 * Keeps one Presenter for each shaped label and sets its Render as the label's Shaper. Apply
 * creates the presenter and Restore disposes of it, handing the label its own settings back.
 * Render builds the shaped layout and writes it into the label's, or records a failure. The
 * methods that read a result go through Current, and the sweeps dispose of presenters without
 * raising the event.
 */
namespace Vantor.Localization.Shaping;

/// <summary>Has labels laid out by the shaper where their typography profile asks for it.</summary>
public static class TextEngine
{
    /// <summary>
    /// A destroyed label keeps its entry, and with it an undisposed layout, until it is restored or
    /// a sweep removes it.
    /// </summary>
    static readonly Dictionary<Text, Presenter> presenters = [];
    static bool? nativeAvailable;

    static TextEngine() => GameLoop.Resetting += ReleaseAll;

    /// <summary>A label has gone back to laying itself out.</summary>
    public static event Action<Text> PresentationChanged;

    /// <summary>Asking loads the shaper.</summary>
    public static bool NativeAvailable => nativeAvailable ??= HB.Loads;

    public static void Apply(Text label, LocaleTypographyProfile? profile)
    {
        // A label without a presenter counts as having a null profile, so asking for null on it
        // ends here too.
        if (!label.IsAlive() || presenters.GetValueOrDefault(label)?.Profile == profile) return;
        // The old presenter must go first: it has forced the label's overflow, and a new one would
        // save that forced value as the label's own.
        Restore(label);
        if (profile is not { UsesShaping: true }) return;
        // The label has been restored by now, so after this exception it lays itself out.
        if (!NativeAvailable) throw new PlatformNotSupportedException("The complex text backend is not included on this target.");
        ReleaseDestroyed();
        presenters[label] = new Presenter(label, profile);
    }

    public static void Restore(Text? label)
    {
        // The entry is gone before the event is raised, so a handler that asks about the label
        // finds it unshaped.
        if (label == null || !presenters.Remove(label, out Presenter? presenter)) return;
        presenter.Dispose();
        PresentationChanged.Raise(label);
    }

    public static bool TryGetRenderedLayout(Text label, [NotNullWhen(true)] out ShapedLayout? layout)
    {
        layout = Current(label) is { Failure: null } presenter ? presenter.Layout : null;
        return layout != null;
    }

    /// <summary>Why a shaped label is blank.</summary>
    public static string? Failure(Text label) => Current(label)?.Failure;

    /// <summary>False for a label that is not shaped.</summary>
    public static bool Capture(Text label, PositionedTextRun target, string locale)
    {
        if (Current(label) is not { } presenter) return false;
        // A failed label is still a shaped one, so it throws here; false would tell the caller to
        // treat it as unshaped.
        if (presenter.Failure != null) throw new InvalidOperationException(presenter.Failure);
        target.SetShaped(presenter.Layout, label, locale);
        return true;
    }

    public static void ReleaseDestroyed() => Release([.. presenters.Keys.Where(label => !label.IsAlive())]);

    public static void ReleaseAll() => Release([.. presenters.Keys]);

    /// <summary>
    /// Takes an array copied from the keys, because the loop removes entries from the dictionary.
    /// </summary>
    static void Release(Text[] labels)
    {
        foreach (Text label in labels)
            if (presenters.Remove(label, out Presenter? presenter)) presenter.Dispose();
    }

    /// <summary>The label's presenter, once it has caught up with the label's words.</summary>
    static Presenter? Current(Text label) =>
        presenters.TryGetValue(label, out Presenter? presenter) && label.Layout != null ? presenter : null;

    sealed class Presenter : IDisposable
    {
        readonly Text source;
        readonly TextOverflow overflow;

        public Presenter(Text label, LocaleTypographyProfile profile)
        {
            source = label;
            Profile = profile;
            overflow = label.Overflow;
            Layout = new ShapedLayout(profile);

            // The label must hand over all its characters; the shaped layout does the cutting.
            label.Overflow = TextOverflow.Overflow;
            label.Shaper = Render;
        }

        public LocaleTypographyProfile Profile { get; }
        public ShapedLayout Layout { get; }
        public string? Failure { get; private set; }

        public void Dispose()
        {
            // A destroyed label is not touched, but its layout is disposed of all the same.
            if (source.IsAlive()) (source.Shaper, source.Overflow) = (null, overflow);
            Layout.Dispose();
        }

        void Render(TextLayout info)
        {
            try
            {
                Layout.Build(source, info.Characters, Profile.rightToLeft, overflow);
                Layout.WriteInto(info);
                // Cleared only once both steps have succeeded, so a reader never sees a half-built
                // layout as good.
                Failure = null;
            }
            catch (Exception exception) when (exception is InvalidOperationException or NotSupportedException)
            {
                // The label is emptied and the reason kept for Failure and Capture. Exceptions of
                // other types pass through to the caller.
                info.Replace([], [], source.FontSize, Vector2.Zero);
                Failure = exception.Message;
                Log.Error("[TextEngine] " + Failure);
            }
        }
    }
}
