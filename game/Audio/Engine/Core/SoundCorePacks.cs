/*
 * Maps a car's id or an engine variant to a pack name, with null where none is listed; that null
 * has to be handled before SoundCorePackStore.Acquire, which uses the name as a dictionary key.
 */
using static Vantor.Audio.ProceduralEngineAudio;

namespace Vantor.Audio;

/// <summary>Which pack below "EngineSound/" a car sounds with, if any.</summary>
public static class SoundCorePacks
{
    /// <summary>
    /// Ids match by exact case. Cars given one name, such as Lissa and P14, share a single pack in
    /// the store.
    /// </summary>
    public static string? ForCar(string carId) => carId switch
    {
        "GT4R" => "rb26dett",
        "Lissa" or "P14" => "sr20det",
        "Falcon" => "v8",
        "Akira" => "lf_ve",
        "DMR" => "k20a",
        "Pacifico" => "dx18",
        "2500G" => "6g72tt",
        "Sovra" => "2jz",
        "TRI-7" or "Hanna" => "13b_rew",
        "Citizen" => "b16b",
        "380X" => "vq35de",
        "Nightcall" => "flat6_930",
        "Eva" => "4g63t",
        "RTI" => "ej_boxer",
        "FlatbedTruck" => "diesel_4jj1",
        "TR86" => "4age",
        "Gazelle" => "f20c",
        "KeiTruck" => "k6a",
        _ => null,
    };

    public static string? ForVariant(EngineVariant variant) => variant switch
    {
        EngineVariant.I4_4AGE => "4age",
        EngineVariant.I6_2JZ_GTE => "2jz",
        EngineVariant.Boxer4_EJ20 => "ej_boxer",
        EngineVariant.V8_Crossplane => "v8",
        _ => null,
    };
}
