/*
 * Gives the engine and the tyres a node each, so that both procedural sounds have an AudioSource
 * of their own.
 */
using Vantor.Audio;

namespace Vantor.Bakery.Cars;

public sealed partial class CarAssembler
{
    const string TyreLoop = "Sounds/TyreSqueal";

    void AddSound()
    {
        var engine = new Node("EngineSound", root);
        engine.Add<AudioSource>();
        engine.Add<ProceduralEngineAudio>();
        var tyres = new Node("TyreSound", root);
        tyres.Add<AudioSource>();
        tyres.Add(new ProceduralTyreAudio { bakedClip = Assets.Load<AudioClip>(TyreLoop) });
    }
}
