using Vantor.Vehicle;

namespace Vantor.Data;

public sealed partial class CarDefinition
{
    Template cachedTemplate;

    /// <summary>The car can be spawned. Answers without loading its model.</summary>
    public bool HasTemplate => !string.IsNullOrEmpty(templatePath) && Assets.Exists(templatePath);

    /// <summary>The controller on the root of the car's template, to be read and not changed.</summary>
    public CarController_V2 Template => Model?.Root.Get<CarController_V2>();

    /// <summary>The template to spawn the car from, loaded on first use; null for a car without one.</summary>
    public Template Model
    {
        get
        {
            if (cachedTemplate.IsAlive() || string.IsNullOrEmpty(templatePath)) return cachedTemplate.OrNull();
            cachedTemplate = Assets.Load<Template>(templatePath);
            if (cachedTemplate == null) Log.Warning($"[CarDefinition] '{Name}' has no car template at \"{templatePath}\".");
            return cachedTemplate;
        }
    }
}
