using Vantor.Data;

namespace Vantor.Cutscenes;

/// <summary>A scene that story content can play.</summary>
public sealed class CutsceneDefinition : Asset, IIdentified
{
    public string id = "";

    string IIdentified.Id => id;
}
