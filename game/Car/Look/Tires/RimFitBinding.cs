/*
 * Listens to a tyre source and, at each change, reseats the tyre node and rescales the rim to the
 * source's spec. RefreshNow subscribes and applies the fit at once; call it after replacing Source
 * or Profile.
 */
namespace Vantor.Car.Look;

/// <summary>Keeps a rim model and its tyre seated in one another while the tyre's size changes.</summary>
public sealed class RimFitBinding : Component
{
    [Authored(Optional = true)] public TireMeshSource Source;
    [Authored] public RimFitProfile Profile;
    [Authored(Optional = true)] public Node RimVisual, TireVisual;
    [Authored] public bool ScaleRimVisual;

    /// <summary>
    /// The source subscribed to, kept apart from Source so that the right one is released after
    /// Source is replaced.
    /// </summary>
    TireMeshSource? bound;

    public void RefreshNow()
    {
        bound?.Changed -= OnSourceChanged;
        bound = Source.OrNull();
        bound?.Changed += OnSourceChanged;
        OnSourceChanged(bound);
    }

    public bool ApplyCalibratedSpec(TireSpec nominal, out string? error)
    {
        // Stands if a check before TryConfigure fails; once reached, that call overwrites it.
        error = "Missing or invalid rim fit profile/source.";
        return Source.IsAlive() && Profile is { IsValid: true }
            && Source.TryConfigure(Profile.Calibrate(nominal), Source.Shape, Source.Appearance, Source.Quality, out error);
    }

    protected override void OnEnable() => RefreshNow();

    protected override void OnDisable()
    {
        bound?.Changed -= OnSourceChanged;
        bound = null;
    }

    void OnSourceChanged(TireMeshSource? owner)
    {
        if (owner == null || Profile is not { IsValid: true }) return;
        TireVisual.OrNull()?.SetLocalPose(Profile.TireCenterFor(owner.Spec), Profile.TireRotation);
        TireVisual.OrNull()?.LocalScale = Vector3.One;
        // With a 17-inch reference at one metre per unit, an 18-inch spec scales the rim's
        // diameter by 18 / 17, about 1.06.
        if (ScaleRimVisual) RimVisual.OrNull()?.LocalScale = Profile.RimScaleFor(owner.Spec);
    }
}
