namespace Vantor.Bakery.CityMap;

/// <summary>
/// A ".map" text. Places are in plan space: map metres to the right and ahead as the map's camera sees them. Water lies at height 0.
/// </summary>
public sealed class MapPlan
{
    public sealed class Pass
    {
        public string track;
        public Vector2 at;
        public float turn, scale = 0.6f;

        /// <summary>The height of the road's lowest point, and the factor on its climbs.</summary>
        public float foot = 100f, rise = 1.3f;

        /// <summary>The colour of its special trees; alpha is their share.</summary>
        public Color crowns;
    }

    public sealed class District
    {
        public Vector2 at;
        public float radius, turn = 40f;
        public Vector2 block = new(64f, 48f);

        /// <summary>Of its tallest buildings. Without one it is a village of gabled houses.</summary>
        public float height;
    }

    public sealed class Landmark
    {
        public LandmarkKind kind;
        public Vector2 at, to;
        public float height;
    }

    public enum LandmarkKind { Tower, Wheel, Bridge, Ship }

    public int seed = 1;

    /// <summary>The yaw of the map's camera.</summary>
    public float heading = 65f;
    public Vector2 centre;
    public float size = 11264f;

    public Pass[] passes = [];
    public District[] districts = [];
    public Landmark[] landmarks = [];

    /// <summary>Right, ahead, height, radius.</summary>
    public Vector4[] peaks = [], volcanoes = [], islands = [];

    /// <summary>Chains of right, ahead and half the width: sea, lakes and rivers alike.</summary>
    public Vector3[][] waters = [];

    /// <summary>Curves through these points, on piers.</summary>
    public Vector2[][] highways = [], railways = [];

    /// <summary>Country roads find their own way between their points. An end close to a pass or to one before them joins it.</summary>
    public Vector2[][] roads = [];

    public string garageTrack, garageId, garageModel;
    public float garageScale = 3f, garageTurn = 205f, garageFocusSize = 600f, garageBrightRadius = 150f;

    public Rect Area => Rect.FromCenter(centre, new Vector2(size));
    public Quaternion ToMap => Turn.AboutUp(heading);
}
