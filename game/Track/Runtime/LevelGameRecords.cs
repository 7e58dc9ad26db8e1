namespace Vantor.Track;

/// <summary>Painted far scenery, and the sectors from which it can be seen: inclusive, wrapping on a loop.</summary>
public struct LevelGameView
{
    public Mesh floor;
    public Material floorMaterial;
    public Mesh[] layers;
    public Material[] layerMaterials, depthMaterials;
    public int firstSector, lastSector;
}

/// <summary>A lamp of the level. Unless it burns always, it follows the look's lamps.</summary>
public struct LevelLightPoint
{
    public Vector3 position;
    public Color color;
    public float range, strength;
    public bool always;
}

/// <summary>A template standing beside the road. Its name is also the site by which cutscenes find it.</summary>
public struct LevelBuilding
{
    public string name;
    public Template prefab;
    public Vector3 position;

    /// <summary>All zero means no rotation.</summary>
    public Quaternion rotation;

    /// <summary>It is put away while it rains.</summary>
    public bool fairWeather;
}

/// <summary>A train that waits at its station until the race comes near.</summary>
public struct LevelGameTrain
{
    public string name;

    /// <summary>The index of the building that is the train's body.</summary>
    public int instance;

    /// <summary>The rail line in the world, and the sector of each of its points.</summary>
    public Vector3[] path;
    public int[] sectors;

    /// <summary>Metres along the rail line.</summary>
    public float station;

    /// <summary>The race distance around which the train sets off.</summary>
    public float trigger, window;

    public float cruise, acceleration;
}

/// <summary>The leaves that blow along a road.</summary>
public struct LevelLeafWind
{
    public Material material;
    public Vector2 length, width;
    public Color tint;
    public int seed;

    /// <summary>Flat (start, end) pairs of raw distances.</summary>
    public float[] spans;
}

/// <summary>The sectors that each building stands in.</summary>
public sealed class BuildingSectors
{
    public int[] start = [], list = [];

    public int Count => Math.Max(0, start.Length - 1);

    public ReadOnlySpan<int> Of(int building) => building < Count ? list.AsSpan(start[building]..start[building + 1]) : [];
}
