namespace Vantor.Car.Look;

/// <summary>One number plate: the player's text, with or without the kana, and its pose from where the factory put it.</summary>
public sealed class LicensePlateView : Component
{
    /// <summary>Metres for each unit of the label.</summary>
    public const float LabelScale = 0.0005f;

    const string MaterialPath = "Plates/Plate", FontPath = "Fonts/Kanit-Bold SDF";
    const string RegionPath = "Plates/Region Atlas", BareRegionPath = "Plates/RegionWithoutKana Atlas";
    const float TextLeft = -190, TextLeftWithoutKana = -270, TextRight = 272, TextMiddle = -48, TextHeight = 240, FontSize = 185;
    const float MinTextScale = 0.55f, SurfaceGap = 0.004f;

    static readonly ShaderId RegionMapId = "_RegionMap", BaseMapId = "_BaseMap", InkId = "_Ink";

    [Authored] public string factoryText = "";
    [Authored(Optional = true)] public MeshRenderer plate, lettering;

    // Kept with a clone, whose plate may have been moved already.
    [Authored] string shownText = "";
    [Authored] bool captured, kanaHidden;
    [Authored] PlateKind kind;
    [Authored] Vector3 authoredPosition;
    [Authored] Quaternion authoredRotation = Quaternion.Identity;
    [Authored] float backDepth, halfWidth = 0.25f;

    public string FactoryText => factoryText;

    /// <summary>What it says, whoever chose it.</summary>
    public string Number
    {
        get => shownText.OrIfEmpty(factoryText);
        set => ApplyText(value, kanaHidden);
    }

    public Color TextColor => lettering == null ? Color.Black : Ink;
    public Texture? BaseTexture => plate == null ? null : Assets.Load<Texture>($"Plates/{Blank} Atlas");

    /// <summary>Kei cars carry yellow plates, and vehicles that work for hire green ones. It shows with the next text.</summary>
    public PlateKind Kind { set => kind = value; }

    string Blank => kind switch { PlateKind.Kei => "Kei", PlateKind.Business => "Business", _ => "Base" };
    Color Ink => Color.FromRgb(kind switch { PlateKind.Kei => 0x14161A, PlateKind.Business => 0xF4F4EEu, _ => 0x16402E });

    /// <summary>These three are in the space of the plate's parent.</summary>
    public Vector3 AuthoredPosition => Captured().authoredPosition;
    public float HalfWidth => Captured().halfWidth;
    public float BackDepth => Captured().backDepth;

    public float SurfaceGapUnits =>
        (Node.Parent?.VectorToWorld(Vector3.Right).Length() ?? 1) is > 1e-5f and var unit ? SurfaceGap * Node.Root.Scale.X / unit : 0;

    public static Quaternion Turn(LicensePlatePose pose) => Engine.Turn.AboutUp(pose.Yaw) * Engine.Turn.AboutRight(pose.Pitch);

    /// <summary>Cars of one model leave the factory with one number on their plates, so a car among others may need another.</summary>
    public static void GiveOwnNumber(Node car, IEnumerable<Node> others)
    {
        List<LicensePlateView> plates = [.. car.FindAllInChildren<LicensePlateView>()];
        HashSet<string?> taken = [.. others.Select(other => other.FindInChildren<LicensePlateView>()?.Number)];
        var office = new Random(taken.Count);
        while (plates.Count > 0 && taken.Contains(plates[0].Number))
            foreach (LicensePlateView plate in plates) plate.Number = LicensePlateText.RandomSerial(office);
    }

    public Texture? RegionTexture(bool hideKana) => plate == null ? null : Assets.Load<Texture>(hideKana ? BareRegionPath : RegionPath);

    /// <summary>No text shows the factory's. Without the kana the text has its room as well.</summary>
    public void ApplyText(string text, bool hideKana)
    {
        (shownText, kanaHidden) = (text, hideKana);
        Captured().plate?.Block.Set(BaseMapId, BaseTexture);
        plate?.Block.Set(RegionMapId, RegionTexture(hideKana));
        plate?.Block.Set(InkId, Ink);
        if (lettering == null) return;

        Text serial = lettering.Node.Get<Text>() ?? CreateLabel();
        serial.Color = Ink;
        serial.Value = string.IsNullOrEmpty(text) ? factoryText : text.Replace(LicensePlateText.PlateDot, '·');
        float left = hideKana ? TextLeftWithoutKana : TextLeft;
        serial.Rect.Size = new Vector2(TextRight - left, TextHeight);
        lettering.Node.LocalPosition =
            new Vector3(-(left + TextRight) / 2 * LabelScale, TextMiddle * LabelScale, lettering.Node.LocalPosition.Z);
    }

    public void ApplyPose(LicensePlatePose pose) => Node.SetLocalPose(AuthoredPosition + pose.Offset, Turn(pose) * authoredRotation);

    protected override void OnCreate() => ApplyText(shownText, kanaHidden);

    Text CreateLabel()
    {
        var serial = lettering.Node.Add(new Text
        {
            Font = Assets.Load<Font>(FontPath),
            FontSize = FontSize,
            MinimumSize = FontSize * MinTextScale / 2,
            AutoSize = true,
            Wrap = false,
            RichText = false,
            Align = TextAlign.Center,
            VerticalAlign = TextVerticalAlign.Middle,
        });
        lettering.Node.Add<WorldText>();
        return serial;
    }

    LicensePlateView Captured()
    {
        if (captured) return this;
        (captured, authoredPosition, authoredRotation) = (true, Node.LocalPosition, Node.LocalRotation);
        plate?.Material ??= Assets.Load<Material>(MaterialPath);
        if (plate?.Mesh == null || Node.Parent == null) return this;

        Bounds box = plate.Mesh.Bounds.Transformed(plate.Node.LocalToWorld * Node.Parent.WorldToLocal);
        halfWidth = Math.Max(Math.Max(authoredPosition.X - box.Min.X, box.Max.X - authoredPosition.X), 0.01f);
        backDepth = Math.Max(authoredPosition.Z - box.Min.Z, 0);
        return this;
    }
}
