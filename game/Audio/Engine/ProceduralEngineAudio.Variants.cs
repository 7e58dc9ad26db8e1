namespace Vantor.Audio;

// The engines and mufflers that a car definition can name.
public sealed partial class ProceduralEngineAudio
{
    public enum EngineVariant
    {
        I4_4AGE, I4_SR20DET, I4_B18C, I6_RB26DETT, I6_2JZ_GTE, Rotary_13B, Boxer4_EJ20, I5_Diesel,
        V6_OddFire, V8_Crossplane, V8_Flatplane, V12,
        V6_VQ35DE = 13, V6_6G72TT, I4_B6ZE, I4_K20A2, I4_4G63T, I4_F20C, Flat6_930,
    }

    public enum MufflerVariant { Stock, SportCatBack, RaceExhaust, StraightPipe }
}
