using Vantor.Vehicle;

namespace Vantor.Data;

public sealed partial class CarDefinition
{
    /// <summary>The car can be spawned. Answers without loading its model.</summary>
    public bool HasTemplate => !string.IsNullOrEmpty(templatePath) && Assets.Exists(templatePath);

    /// <summary>The controller on the root of the car's template, to be read and not changed.</summary>
    public CarController_V2? Template => Model?.Root.Get<CarController_V2>();

    /// <summary>The template to spawn the car from, loaded on first use and not held here, so that it can be unloaded.</summary>
    public Template? Model
    {
        get
        {
            if (string.IsNullOrEmpty(templatePath)) return null;
            var model = Assets.Load<Template>(templatePath);
            if (model == null) Log.Warning($"[CarDefinition] '{Name}' has no car template at \"{templatePath}\".");
            return model;
        }
    }
}
