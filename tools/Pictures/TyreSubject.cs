/*
 * Builds a tyre of a given size on a rim and photographs it with the sample fitment panel. Draw
 * parses the four figures, has Stand assemble rim, tyre and fitting session, and sends the figures
 * through that session between Begin and Commit. The TireMeshSource is what ties it together: the
 * session changes it, the tyre view shows it and the panel has it as its target.
 */
using Vantor.Car.Look;

namespace Vantor.Tools;

/// <summary>A tyre on a rim of its own beside the sample panel that fits it. The size counts in mm, per cent and twice inches.</summary>
public sealed class TyreSubject : IPictureSubject
{
    const float Inch = 0.0254f, Distance = 3.3f;

    /// <summary>The tyre sits this much inside the rim's lips.</summary>
    const float Seat = 0.98f;

    public string Name => "tyre";
    public string Example => "225/45/17/8";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        float[] figures = [.. what.Split('/').Select(figure => float.TryParse(figure, out float value) ? value : float.NaN)];
        // Exactly four figures, in the order of the setters below. 225/45/17/8 is 225 mm wide with
        // a sidewall of 45 per cent of that, about 101 mm, on a rim 17 inches across and 8 wide.
        if (figures is not [var width, var aspect, var diameter, var rim])
            throw new UsageException($"\"{what}\" is no size of a tyre, such as {Example}.");

        CarSubject.LightAs(TrackTimeOfDay.Day);
        var wheel = Assets.Load<WheelDefinition>("Wheels/" + arguments.Get("rims", "wheel_deep_five"));
        TireGarageSession fitting = Stand(wheel, out TireMeshSource source);
        fitting.Begin();
        fitting.SetSectionWidthMm(width);
        fitting.SetAspectRatioPercent(aspect);
        fitting.SetRimDiameterInches(diameter);
        fitting.SetRimWidthInches(rim);
        // A refused size ends here with the session's own reason as the message.
        if (!fitting.Commit()) throw new UsageException(fitting.LastError);

        var camera = new Node("Camera").Add(new Camera { isMain = true, background = Color.Parse("#8FA6B8"), fieldOfView = 32f });
        Quaternion view = Turn.Euler(8f, -60f, 0f);
        // The camera backs off from the origin along its view and rises 0.53, which puts the
        // origin below the middle: 0.53 / 3.3 is 0.16, against 0.29 at the lower edge.
        camera.Node.SetPose(view.Forward * -Distance + view.Up * 0.53f, view);
        Assets.Load<Template>("UI/Samples/TireFitment").Instantiate<TireDemoPanel>(Canvas.Create("Canvas").Node).target = source;
        GameLoop.AdvanceFor(0.1f);
        return Pictures.Capture();
    }

    /// <summary>The rim and the tyre, which grow and shrink together, and what fits one to the other.</summary>
    static TireGarageSession Stand(WheelDefinition wheel, out TireMeshSource source)
    {
        var stand = new Node("Stand");
        source = stand.Add<TireMeshSource>();
        source.SetMaterial(TireVisualApplicator.ResolveMaterial());
        source.SetQuality(TireQuality.Garage);
        Node rim = wheel.Template.Instantiate(stand);
        CarVisualCustomizationApplicator.ApplyRimFinish(rim, wheel.DefaultRimFinish, wheel.DefaultRimColor.Color);
        var art = rim.FindAllInChildren<MeshRenderer>().Select(part => part.WorldBounds);
        // The rim has to be measured before the binding below is added, because that one may scale
        // it. The box is in world space but serves as local measures, so the stand must stay
        // unmoved and unscaled.
        Bounds box = Bounds.Around([.. art.SelectMany(part => new[] { part.Min, part.Max })]);
        // Takes the rim's art to be a 17 inch wheel, whatever its mesh units. A box 0.5 high gives
        // a seat of 0.49 and 0.4318 / 0.49 = 0.88 metres per unit; a box 0.2 wide then counts as
        // about 6.9 inches.
        float seat = box.Size.Y * Seat, unit = 17f * Inch / seat;
        var tyre = new Node("Tyre", stand).Add<TireWheelView>();
        tyre.SetSource(source);
        var profile = new RimFitProfile
        {
            MetersPerMeshUnit = unit, ReferenceRimWidthInches = box.Size.X * unit / Inch, TireCenterLocal = box.Center,
            MeasuredOpeningDiameterLocal = seat, MeasuredBeadWidthLocal = box.Size.X,
        };
        stand.Add(new RimFitBinding { Source = source, RimVisual = rim, TireVisual = tyre.Node, ScaleRimVisual = true, Profile = profile });
        var fitting = stand.Add<TireGarageSession>();
        fitting.SetTarget(source);
        // Session and binding share one profile, so both reckon with the same rim.
        fitting.SetFitProfile(profile);
        return fitting;
    }
}
