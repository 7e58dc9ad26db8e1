namespace Vantor.Environment;

/// <summary>For the makers' tools: what stands between the houses of a town, and where nothing may.</summary>
public sealed class TownDressing : Component
{
    public struct Placed
    {
        public string model;
        public Vector3 position;
        public Quaternion rotation;

        /// <summary>Metres along the road.</summary>
        public float station;
        public int side;
    }

    [Authored] public string planFile = "RealTracks/Design/VuzezadRework/town_plan.txt";
    [Authored] public string lotsParent = "Valley Town";
    [Authored] public int seed = 7;
    [Authored] public Material propMaterial, overlayMaterial, wireMaterial;
    [Authored] public VillageFootprint[] keepOut = [];
    [Authored] public Placed[] poles = [], vendingMachines = [], vehicleSpots = [];
}
