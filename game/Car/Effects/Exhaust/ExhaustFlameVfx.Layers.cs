/*
 * Draws a flame as five renderers under its node: four use the drop-shaped mesh and the smoke uses
 * the flat plate. BuildLayers comes first and leaves them hidden, and PickFlipbooks chooses a
 * sheet and a starting frame for each layer. ShowLayers then works out the length, radius and
 * travel of the moment, asks LookOf for each layer's frame and opacity, and passes what is visible
 * to Place and Paint. The layer number ties it together: it indexes the renderers, the sheets, the
 * offsets and the names. HideLayers turns everything off.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// The five layers, painted over one another like a drawing's tones: the larger and dimmer first.
public sealed partial class ExhaustFlameVfx
{
    /// <summary>
    /// Layers 0 to 2 are combustion, 3 the tongue and 4 the smoke. Their sorting orders run from 20
    /// to 24, and the particles take 25.
    /// </summary>
    const int LayerCount = 5, CombustionLayerCount = 3, TongueLayer = 3, SmokeLayer = 4, FirstSortingOrder = 20;
    const float LeastSustained = 0.004f, LeastOpacity = 0.003f, SmokeDelay = 0.025f, SmokeSeconds = 0.36f, SmokeColorize = 0.15f;

    /// <summary>By how many entries of the catalogue the inner layers run ahead of the outermost.</summary>
    static readonly int[] FlipbookSteps = [0, 3, 7];

    /// <summary>
    /// The roll turns each layer about the flame's axis, so the seams of layers with the same mesh
    /// fall on different sides; the smoke's 90 stands its level plate upright.
    /// </summary>
    static readonly (string Name, float Roll)[] Layers =
    [
        ("CC0 Flame Body", 0f), ("CC0 Outer Combustion", 60f), ("CC0 Hot Core", 120f), ("CC0 Pressure Flash", 30f), ("CC0 After Smoke", 90f),
    ];

    static readonly ShaderId MainMapId = "_MainMap", FrameId = "_Frame", FrameCountId = "_FrameCount", ColumnsId = "_Columns";
    static readonly ShaderId RowsId = "_Rows", AtlasSizeId = "_AtlasSize", TintId = "_Tint", OpacityId = "_Opacity";
    static readonly ShaderId ColorizeId = "_Colorize", BodyColorId = "_BodyColor", CoreColorId = "_CoreColor";
    static readonly ShaderId SheathColorId = "_SheathColor", LayerId = "_Layer", PhaseId = "_Phase", TurbulenceId = "_Turbulence";
    static readonly ShaderId CoolMapId = "_CoolMap", WarmMapId = "_WarmMap", VariantBlendId = "_VariantBlend";
    static readonly ShaderId DetailStrengthId = "_DetailStrength";

    /// <summary>All that a layer is painted with, the one that was named last first.</summary>
    static readonly ShaderId[] PaintIds =
    [
        DetailStrengthId, VariantBlendId, WarmMapId, CoolMapId, TurbulenceId, PhaseId, LayerId, SheathColorId, CoreColorId, BodyColorId,
        OpacityId, AtlasSizeId, RowsId, ColumnsId, FrameCountId, FrameId, MainMapId,
    ];

    readonly MeshRenderer[] renderers = new MeshRenderer[LayerCount];
    /// <summary>
    /// An entry without a texture means that the layer has no sheet, and ShowLayers passes over it.
    /// </summary>
    readonly Flipbook[] selected = new Flipbook[LayerCount];
    readonly float[] frameOffsets = new float[LayerCount];
    Color bodyColor, coreColor, sheathColor;
    float brightness, opacityScale = 1f;
    bool shown;

    /// <summary>The sheet that a layer draws, or "None".</summary>
    public string GetSelectedFlipbookName(int layer) =>
        (uint)layer < LayerCount && selected[layer].Texture is { } sheet ? sheet.Name : "None";

    void BuildLayers()
    {
        for (int i = 0; i < LayerCount; i++)
        {
            bool isSmoke = i == SmokeLayer;
            renderers[i] = new Node(Layers[i].Name, Node) { Layer = Node.Layer, LocalRotation = Turn.AboutForward(Layers[i].Roll) }
                .Add(new MeshRenderer
                {
                    Mesh = isSmoke ? sharedPlateMesh : sharedFlameVolumeMesh,
                    Material = isSmoke ? sharedSmokeMaterial : sharedFlameMaterial,
                    SortingOrder = FirstSortingOrder + i,
                });
            renderers[i].Block.Reserve(PaintIds);
            // Agrees with shown being false at the start, so HideLayers has nothing to do until
            // ShowLayers has run.
            renderers[i].ForcedOff = true;
        }
    }

    void HideLayers()
    {
        if (!shown) return;
        foreach (MeshRenderer layer in renderers) layer.ForcedOff = true;
        shown = false;
    }

    /// <summary>Another fire for each burst, or all would look the same.</summary>
    void PickFlipbooks()
    {
        // Without a combustion sheet nothing is picked, not even flash or smoke, and the earlier
        // choice stays.
        if (combustionCatalog is not { Length: > 0 }) return;
        for (int i = 0; i < CombustionLayerCount; i++)
        {
            // With ten entries and the cursor at 8 the layers would take 8, 1 and 5. With a single
            // entry they share it, and only the random starting frame tells them apart.
            selected[i] = combustionCatalog[(combustionCursor + FlipbookSteps[i]) % combustionCatalog.Length];
            frameOffsets[i] = Chance.Range(0, selected[i].FrameCount);
        }
        combustionCursor = (combustionCursor + 1) % combustionCatalog.Length;
        PickNext(flashCatalog, ref flashCursor, TongueLayer);
        PickNext(smokeCatalog, ref smokeCursor, SmokeLayer);
        // Only a looping sheet may start anywhere; one that plays once keeps the offset 0 that
        // PickNext gave it.
        if (!selected[SmokeLayer].OneShot) frameOffsets[SmokeLayer] = Chance.Range(0, selected[SmokeLayer].FrameCount);
    }

    /// <summary>
    /// Takes the entry at the cursor and moves the cursor on, back to 0 after the last. An empty
    /// catalogue leaves layer and cursor alone, which also avoids a remainder by zero.
    /// </summary>
    void PickNext(Flipbook[] catalog, ref int cursor, int layer)
    {
        if (catalog.Length == 0) return;
        (selected[layer], frameOffsets[layer]) = (catalog[cursor % catalog.Length], 0f);
        cursor = (cursor + 1) % catalog.Length;
    }

    void ShowLayers(float energy, float development, float progress, float clock)
    {
        // Two sines of different speed and phase make the flicker uneven. It changes the length
        // alone, not the radius.
        float flutter = 1f + Tuning.flutterPrimaryAmplitude * MathF.Sin(Tuning.flutterPrimarySpeed * clock + flutterPhase)
            + Tuning.flutterSecondaryAmplitude * MathF.Sin(Tuning.flutterSecondarySpeed * clock + 1.7f * flutterPhase);
        (Vector2 lengths, Vector2 radii, float share) = IsBursting
            ? (Tuning.burstLengthRange, Tuning.burstRadiusRange, development)
            : (Tuning.sustainLengthRange, Tuning.sustainRadiusRange, energy);
        float length = flutter * baseLength * lengthVariation * Lerp(lengths.X, lengths.Y, share);
        float radius = baseRadius * Lerp(radii.X, radii.Y, share);
        // Only a burst leaves the pipe: its travel begins at plumeTravelStart and ends at
        // baseLength * plumeTravel, while a sustained flame stays put.
        float travel = IsBursting ? baseLength * SmoothRamp(Tuning.plumeTravelStart, 1f, progress) * Tuning.plumeTravel : 0f;

        shown = true;
        for (int i = 0; i < LayerCount; i++)
        {
            if (selected[i].Texture == null) continue;
            (float frame, float opacity) = LookOf(i, energy, clock);
            // A layer too faint to see is switched off and neither placed nor painted. Its old
            // values do no harm, as both steps run again in the frame that shows it.
            renderers[i].ForcedOff = opacity * opacityScale <= LeastOpacity;
            if (renderers[i].ForcedOff) continue;
            Place(i, radius, length, travel, clock);
            Paint(i, frame, opacity * opacityScale);
        }
    }

    (float Frame, float Opacity) LookOf(int layer, float energy, float clock)
    {
        Flipbook book = selected[layer];
        if (layer == SmokeLayer)
        {
            // The age is 0 until 0.025 s after the burst and 1 at 0.385 s.
            float age = Clamp01((burstAge - SmokeDelay) / SmokeSeconds), last = book.FrameCount - 1;
            // The veil rises over the first 12% of that age and sinks from 48% on; at 0.74 it is
            // down to half.
            float veil = SmoothStep(age / 0.12f) * (1f - SmoothStep((age - 0.48f) / 0.52f));
            float seconds = MathF.Max(0f, burstAge - SmokeDelay);
            // The opacity goes by burstStrength and not by energy, so the smoke doesn't fade along
            // with the fire.
            return (book.OneShot ? age * last : FrameAt(layer, seconds), Tuning.smokeOpacity * burstStrength * veil);
        }
        // Must stand before the tongue's case, which counts from a burst. Here the tongue loops by
        // the clock like the combustion layers and takes the inner opacity.
        if (sustained > LeastSustained && !IsBursting)
            return (FrameAt(layer, clock), sustained * (layer == 0 ? Tuning.sustainedOuterOpacity : Tuning.sustainedInnerOpacity));
        // The flash sheet is stretched over the burst, however long that is: halfway through, its
        // 25 frames are at 0.5 * 24 = 12.
        if (layer == TongueLayer) return (Clamp01(burstAge / burstDuration) * (book.FrameCount - 1), Tuning.tongueOpacity * energy);
        return (FrameAt(layer, burstAge), energy * (layer == 0 ? Tuning.outerOpacity : layer == 1 ? Tuning.bodyOpacity : Tuning.coreOpacity));
    }

    /// <summary>
    /// At 30 frames a second, with an offset of 10, two seconds give 70, which wraps round in 64
    /// frames to 6.
    /// </summary>
    float FrameAt(int layer, float seconds) =>
        Repeat(selected[layer].FramesPerSecond * seconds + frameOffsets[layer], selected[layer].FrameCount);

    void Place(int layer, float radius, float length, float travel, float clock)
    {
        if (layer == SmokeLayer)
        {
            // The plate widens from smokeScale.X by smokeSpread in the course of 0.36 s, counted
            // from the burst itself and not from the end of the delay.
            float width = Tuning.smokeScale.X + Clamp01(burstAge / SmokeSeconds) * Tuning.smokeSpread;
            Put(new(0f, 0f, 0.08f * length), new(radius * width, length * Tuning.smokeScale.Y));
        }
        else if (layer == TongueLayer)
        {
            // The factor 0.83 in the cosine keeps the two axes out of step, so the tongue wanders
            // instead of circling.
            float turn = Tuning.tongueWanderSpeed * clock + flutterPhase, aside = radius * Tuning.tongueWanderRadius;
            Put(new(aside * MathF.Sin(turn), aside * MathF.Cos(0.83f * turn), 1.22f * travel + length * Tuning.tongueForwardOffset),
                new Vector2(radius, length) * Tuning.tongueScale);
        }
        else
        {
            (float follows, Vector2 scale) = layer switch
            {
                0 => (0.58f, Tuning.outerScale),
                1 => (0.5f, Tuning.bodyScale),
                _ => (0.4f, Tuning.coreScale),
            };
            // The inner layers follow the plume less: for a travel of 0.2 the body layer 0 moves
            // 0.116, layer 1 moves 0.1 and the core 0.08, while the tongue runs ahead by 0.244. So
            // the layers draw apart as a burst goes on.
            Put(new(0f, 0f, follows * travel + (layer == 2 ? 0.025f * length : 0f)), new Vector2(radius, length) * scale);
        }

        void Put(Vector3 position, Vector2 size)
        {
            Node node = renderers[layer].Node;
            node.LocalPosition = position;
            // The meshes reach 1 to the side and 1 along z, so the scale is simply the radius
            // twice and then the length.
            node.LocalScale = new(size.X, size.X, size.Y);
        }
    }

    void Paint(int layer, float frame, float opacity)
    {
        Flipbook book = selected[layer];
        PropertyBlock block = renderers[layer].Block;
        block.Set(MainMapId, book.Texture);
        block.Set(FrameId, frame);
        block.Set(FrameCountId, book.FrameCount);
        block.Set(ColumnsId, book.Columns);
        block.Set(RowsId, book.Rows);
        block.Set(AtlasSizeId, new Vector4(book.Texture.Width, book.Texture.Height, 1f / book.Texture.Width, 1f / book.Texture.Height));
        block.Set(OpacityId, opacity);
        // The smoke has a material of its own, which takes a tint and none of the fire values
        // below.
        if (layer == SmokeLayer)
        {
            block.Set(TintId, Tuning.smokePlateTint);
            block.Set(ColorizeId, SmokeColorize);
            return;
        }

        // The brightness picks a point in the output range, and the three colours are multiplied
        // by it alike, so their balance stays.
        float output = Lerp(Tuning.emissiveOutputRange.X, Tuning.emissiveOutputRange.Y, brightness);
        block.Set(BodyColorId, bodyColor * output);
        block.Set(CoreColorId, coreColor * output);
        block.Set(SheathColorId, sheathColor * output);
        block.Set(LayerId, layer);
        // Sets the layers' phases apart: 0, 7.31, 14.62 and 21.93 on top of flutterPhase.
        block.Set(PhaseId, 7.31f * layer + flutterPhase);
        block.Set(TurbulenceId, layer == 0 ? Tuning.turbulence.X : layer == TongueLayer ? Tuning.turbulence.Z : Tuning.turbulence.Y);
        block.Set(CoolMapId, selected[0].Texture);
        // The tongue, layer 3, is held to entry 2, so its warm map is the core's combustion sheet
        // and not its own flash sheet.
        block.Set(WarmMapId, selected[Math.Min(layer, CombustionLayerCount - 1)].Texture);
        // Z belongs to the core here and the tongue shares Y with layer 1, whereas in the
        // turbulence above Z is the tongue's and the core shares Y.
        block.Set(VariantBlendId, layer == 0 ? Tuning.variantBlend.X : layer == 2 ? Tuning.variantBlend.Z : Tuning.variantBlend.Y);
        block.Set(DetailStrengthId, layer == TongueLayer ? Tuning.detailStrength.Y : Tuning.detailStrength.X);
    }
}
