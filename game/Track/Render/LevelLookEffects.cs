using System.Text;
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>What an effect is told when its look is shown.</summary>
public readonly record struct LevelLookContext(LevelSky? Sky, LevelLook? Look, RaceTrack? Track, LevelGame Game);

/// <summary>A component in a look's effect template that wants to know its level.</summary>
public interface ILevelLookEffect
{
    void Bind(in LevelLookContext context);

    /// <param name="sunCover">How much of the sun the camera's stretch of road sees, 0 to 1.</param>
    void CellChanged(float sunCover);
}

/// <summary>Shows the effect templates of the current look. Each is made once, and only switched when looks change.</summary>
public sealed class LevelLookEffects(Node root)
{
    readonly OrderedDictionary<Template, Node> instances = [];
    readonly List<ILevelLookEffect> shown = [];
    LevelLookContext context;
    float sunCover = 1f;

    public LevelLook? Look => context.Look;
    public bool On { get; private set; } = true;
    public int InstanceCount => instances.Count;

    public void Show(LevelSky? sky, LevelLook? look, RaceTrack? track, LevelGame game)
    {
        context = new LevelLookContext(sky, look, track, game);
        ShowAgain();
    }

    public void CellChanged(float cover)
    {
        sunCover = cover;
        foreach (var effect in shown) effect.CellChanged(cover);
    }

    public void SetOn(bool value)
    {
        On = value;
        ShowAgain();
    }

    public void Restart()
    {
        foreach (var instance in instances.Values) instance.Destroy();
        instances.Clear();
        ShowAgain();
    }

    public string Status()
    {
        var status = new StringBuilder($"effects {(On ? "on" : "OFF")}, look {Look?.Name ?? "none"}, {InstanceCount} instances");
        foreach (var instance in instances.Values.Where(Liveness.IsAlive))
        {
            status.Append($"; {instance.Name} {(instance.Active ? "shown" : "hidden")}:");
            foreach (var component in instance.FindAllInChildren<Component>()) status.Append($" {component.GetType().Name}");
        }
        return status.ToString();
    }

    void ShowAgain()
    {
        foreach (var instance in instances.Values.Where(Liveness.IsAlive)) instance.Active = false;
        shown.Clear();
        if (!On) return;
        Activate(Look?.effects, Look?.smoke);
        if (context.Sky?.sharedEffects != Look?.effects) Activate(context.Sky?.sharedEffects, null);
    }

    // An effect is bound while it is inactive, so that its enabled hook already knows the level.
    void Activate(Template? template, SmokeFogSettings? smoke)
    {
        if (template == null) return;
        if (instances.TryGetValue(template, out var instance) && instance.IsAlive()) LookEnvironment.GiveSmoke(instance, smoke);
        else instance = instances[template] = LookEnvironment.InstantiateStaged(template, root, smoke);
        foreach (var effect in instance.FindAllInChildren<ILevelLookEffect>())
        {
            effect.Bind(context);
            effect.CellChanged(sunCover);
            shown.Add(effect);
        }
        instance.Active = true;
    }
}
