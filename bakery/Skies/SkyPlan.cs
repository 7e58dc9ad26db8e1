using Vantor.Environment;

namespace Vantor.Bakery.Skies;

/// <summary>What a ".sky" text says. All measures are degrees as seen from the road; headings run from +z towards +x.</summary>
public sealed class SkyPlan
{
    /// <summary>One range of mountains all round the horizon.</summary>
    public sealed class Range
    {
        public int peaks = 14;
        public Vector2 height = new(3f, 6f);

        /// <summary>A lone snow-capped cone in this range, as its heading and height; none at height 0.</summary>
        public Vector2 volcano;
    }

    /// <summary>Clouds of one motif, spread evenly round the sky.</summary>
    public sealed class CloudRing
    {
        public string motif = "";

        /// <summary>0 to 3. A look's material says which families show.</summary>
        public int family;
        public int count = 6;
        public float heading;
        public Vector2 elevation, width;
    }

    public sealed class Town
    {
        public float heading, width = 14f;
        public int lights = 120;
    }

    /// <summary>The sun or the moon. It stands where the key light of an atmosphere comes from.</summary>
    public sealed class Disc
    {
        public string name = "", atmosphere = "";

        /// <summary>Of the outermost ring of its glow.</summary>
        public float diameter = 40f;

        /// <summary>Added to the light's elevation, to bring the disc into the picture.</summary>
        public float lift;
    }

    public int seed = 1;
    public string cloudAtlas = "";
    public ProceduralStarfieldSettings stars;

    /// <summary>From the farthest to the nearest, as they are drawn.</summary>
    public Range[] ranges = [];
    public CloudRing[] cloudsClear = [], cloudsRain = [];
    public Town[] towns = [];
    public Disc[] discs = [];
}
