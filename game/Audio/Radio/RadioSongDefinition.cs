using Vantor.Data;

namespace Vantor.Audio;

/// <summary>One song of the radio, which story content can ask for.</summary>
public sealed class RadioSongDefinition : Asset
{
    public string id = "";
    public string title = "";
    public AudioClip clip;

    public new string Id => id.OrIfBlank(Name);
    public string Title => title.OrIfBlank(Name);
    public AudioClip Clip => clip;
}
