/*
 * Holds the asset and component classes that the tests fill from JSON and XML files. Their initial
 * values are part of the tests, since a field that a file leaves out has to keep them.
 */
namespace Vantor.Engine.Tests;

public enum SampleGrade { Low, High }

public sealed class SampleTuning
{
    public float grip = 1f, power = 2f;
    public Node marker;
}

public sealed class SampleDefinition : Asset
{
    public string title = "untitled";
    public int count = 3;
    public float? limit;
    public SampleGrade grade;
    public Color tint = Color.White;
    public Vector3 offset;
    /// <summary>
    /// Differs from the 2 of the class itself, so that a record filled in place can be told from a
    /// new one.
    /// </summary>
    public SampleTuning tuning = new() { power = 5f };
    public List<SampleTuning> steps = [];
    public Dictionary<string, float[]> table = [];
    public SampleDefinition other;
    public Template model;
    public Texture picture;
}

public sealed class SampleLabel : Component
{
    [Authored] public string text = "";
    /// <summary>
    /// Without [Authored] a clone does not take it over: a 7 in the live component is 0 in the
    /// copy.
    /// </summary>
    public int runTimeState;
}

public sealed class SamplePanel : Component
{
    [Authored] public SampleLabel heading;
    [Authored(Optional = true)] public SampleLabel inner;
    [Authored(Optional = true)] public Node[] lamps = [];
    [Authored] public SampleTuning tuning = new();
    [Authored] public List<SampleTuning> zones = [];
    [Authored] public Template row;
}
