using System.Text.Json.Serialization;

namespace Vantor.Data;

/// <summary>What of a sticker does not depend on the car's mesh. The field names are its stored form.</summary>
public sealed class PortableDecalPlacement
{
    public Vector3 anchorDirection;
    public float rotationDegrees;
    public bool flipHorizontal;
    public float sizeFraction;
    public string stickerId;
    public string? text;
    public Color tint = Color.White;
    public string finish;

    /// <summary>Older texts lack it.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)] public float anchorReach;

    public PortableDecalPlacement() { }

    public PortableDecalPlacement(DecalPlacement placement)
    {
        anchorDirection = placement.AnchorDirection.Normalized();
        rotationDegrees = placement.RotationDegrees;
        flipHorizontal = placement.FlipHorizontal;
        sizeFraction = placement.SizeFraction;
        stickerId = placement.StickerId;
        text = placement.Text;
        tint = placement.Tint;
        finish = placement.Finish;
        anchorReach = placement.AnchorReach;
    }

    public DecalPlacement ToRuntime() => new()
    {
        AnchorDirection = anchorDirection.Normalized(),
        RotationDegrees = rotationDegrees,
        FlipHorizontal = flipHorizontal,
        SizeFraction = sizeFraction,
        StickerId = stickerId,
        Text = text,
        Tint = tint,
        Finish = finish,
        AnchorReach = anchorReach,
    };
}

/// <summary>The stored form of a car's stickers.</summary>
public sealed class PortableDecalPlacementList
{
    public int schemaVersion = 2;
    public List<PortableDecalPlacement> items = [];
}

/// <summary>The older stored form, which pins stickers to triangles. It is still written for a sticker without a direction.</summary>
public sealed class DecalPlacementList
{
    public List<DecalPlacement> items = [];
}

/// <summary>Just enough of either form to tell which it is.</summary>
public sealed class DecalSchemaMarker
{
    public int schemaVersion;
}
