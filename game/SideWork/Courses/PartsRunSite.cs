namespace Vantor.Story;

/// <summary>One end of a workshop run: a spot by the road, with marks for the truck, the camera and the cargo.</summary>
public sealed partial class PartsRunSite : Component
{
    [Authored] string siteId;
    [Authored] float rawStationMetres;
    [Authored] int rawSide = -1;
    [Authored(Optional = true)] Node parkedPose, cameraPose, departurePose, cargoPose;

    public string SiteId => siteId;
    public float RawStation => rawStationMetres;
    public int RawSide => rawSide;
    public Node ParkedPose => parkedPose;
    public Node CameraPose => cameraPose;
    public Node DeparturePose => departurePose;
    public Node CargoPose => cargoPose;
    public bool IsAuthored => parkedPose != null && cameraPose != null && rawSide is 1 or -1;
}
