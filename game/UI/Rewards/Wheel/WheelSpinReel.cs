/*
 * Slots are numbered without end, and slot n is centred on the marker when offset equals n times
 * stride. Tick moves offset, by the idle drift or by Roll during a spin, then Layout puts a few
 * reused tiles over the slots in view and ReportCrossings raises FaceCrossed. Prizes sit in a ring
 * that PrizeAt fills when a slot is first asked for, which lets Spin plant its winner well ahead.
 * Build has to come first, as Tick and Spin do nothing without tiles. A landed reel stays still
 * until ResetFaces or another Spin.
 */
namespace Vantor.UI.Rewards;

/// <summary>An endless strip of prizes behind a marker. It creeps at rest, and rolls to a prize that has been drawn already.</summary>
public sealed partial class WheelSpinReel : Component
{
    const int RingSize = 256, FewestTiles = 3, MostTiles = 24, MostCrossings = 4, MostDraws = 6;
    const float SmallestFace = 32f;

    [Authored] UiRect viewport, strip;
    [Authored] Template tilePrefab;
    [Authored] float faceHeight = 280f, slotGap, tileScale = 1f, faceSideInset, idleDrift = 14f;
    [Authored] float focusScale = 1f, edgeFade = 0.45f, focusFalloffSlots = 0.85f;
    [Authored] int overhangTiles = 2;

    readonly (int Slot, WheelSpinPrize? Prize)[] ring = new (int, WheelSpinPrize?)[RingSize];
    readonly List<WheelSpinTile> tiles = [];
    float offset, stride = 1f, faceExtent;
    int lastCrossedSlot;

    /// <summary>A face has passed the marker, at this share of the spin.</summary>
    public event Action<float> FaceCrossed;

    public bool SuperPool { get; set; }
    public Color? FrameTint { get; set; }

    /// <summary>It has landed, and stands still.</summary>
    public bool Resting { get; private set; }

    public bool IsBuilt => tiles.Count > 0;
    public float SlotStride => stride;
    public WheelSpinPrize? FaceAtMarker => PrizeAt(MarkerSlot(offset));

    /// <summary>
    /// Rounds to the nearest slot: with a stride of 300, an offset of 449 gives slot 1 and 450
    /// gives slot 2.
    /// </summary>
    public int MarkerSlot(float at) => Maths.FloorToInt(at / stride + 0.5f);

    /// <summary>
    /// The mask needs a ring size that is a power of two, and it also takes negative slots: -1
    /// lands in entry 255. Slots 256 apart share an entry, so a spin has to stay shorter than that
    /// for its planted prize to survive.
    /// </summary>
    public void SetPrizeAt(int slot, WheelSpinPrize prize) => ring[slot & (RingSize - 1)] = (slot, prize);

    public WheelSpinPrize? PrizeAt(int slot)
    {
        ref var entry = ref ring[slot & (RingSize - 1)];
        // The stored number tells whether the entry still belongs to this slot. The check for null
        // is needed too, because a cleared entry reads as slot 0.
        if (entry.Slot != slot || entry.Prize == null) entry = (slot, DrawFillerFor(slot));
        return entry.Prize;
    }

    // The same prize three times over would look as if there were no other.
    WheelSpinPrize? DrawFillerFor(int slot, WheelSpinPrize? atMost = null)
    {
        WheelSpinPrize? prize = null;
        // After the last draw a twin is accepted, so a pool with a single prize cannot loop for
        // ever.
        for (int draws = 0; draws < MostDraws; draws++)
        {
            prize = atMost == null ? WheelSpinPool.DrawFiller(SuperPool) : WheelSpinPool.DrawFiller(atMost, SuperPool);
            if (!Stands(prize, slot - 1) && !Stands(prize, slot + 1)) break;
        }
        return prize;
    }

    bool Stands(WheelSpinPrize prize, int slot) =>
        ring[slot & (RingSize - 1)] is var (at, other) && at == slot && other?.TileLine == prize?.TileLine;

    public void Build()
    {
        if (IsBuilt) return;
        if (viewport == null || strip == null || tilePrefab == null)
        {
            Log.Error("[WheelSpinReel] Viewport, strip and tile prefab must all be assigned on the WheelSpinScreen prefab.");
            return;
        }

        float height = faceHeight > 0f ? faceHeight : viewport.Height;
        // The lower bound also keeps the divisions by stride away from zero.
        stride = MathF.Max(height * tileScale + slotGap, SmallestFace);
        faceExtent = MathF.Min(height * tileScale, stride) / 2f;
        // Enough to cover the window, plus the overhang at both ends. A window of 900 with a
        // stride of 280 needs 4, and an overhang of 2 makes 8.
        int count = Math.Clamp(Maths.CeilToInt(viewport.Height / stride) + 2 * overhangTiles, FewestTiles, MostTiles);
        for (int i = 0; i < count; i++)
        {
            var tile = tilePrefab.Instantiate<WheelSpinTile>(strip.Node);
            tile!.Node.Name = $"Tile_{i}";
            // The width is divided by the scale that ApplyFocus puts on the node, so the tile
            // fills the window on screen. The height stays unscaled, since stride already has the
            // scale in it.
            tile.Body.Size = new Vector2(MathF.Max(viewport.Width - 2f * faceSideInset, SmallestFace) / tileScale, height);
            tiles.Add(tile);
        }
        Layout();
    }

    /// <summary>Fills the strip afresh from the present pool, and lets it creep again.</summary>
    public void ResetFaces()
    {
        Resting = false;
        Array.Clear(ring);
        // Emptying the tiles makes Layout present each one again, and so pick up a changed
        // FrameTint.
        foreach (WheelSpinTile tile in tiles) tile.Present(null, FrameTint);
        Layout();
    }

    public void Tick(float deltaTime)
    {
        if (!IsBuilt || Resting) return;
        if (Spinning) Roll(deltaTime);
        else offset += idleDrift * deltaTime;
        Layout();
        ReportCrossings();
    }

    // A tile keeps its slot until that has left the window, so only one is filled anew for each face that passes.
    void Layout()
    {
        if (!IsBuilt) return;
        int marker = MarkerSlot(offset), first = Maths.FloorToInt((offset - viewport.Height / 2f) / stride) + 1 - overhangTiles;
        for (int slot = first; slot < first + tiles.Count; slot++)
        {
            // The second remainder brings negative slots into range: with 8 tiles, slot -1 uses
            // tile 7.
            WheelSpinTile tile = tiles[(slot % tiles.Count + tiles.Count) % tiles.Count];
            if (PrizeAt(slot) is var prize && prize != tile.Prize) tile.Present(prize, FrameTint);

            float y = slot * stride - offset;
            // Fades from the edge of the face outwards. With a stride of 280 and no gap, the
            // neighbour of a centred face gets 1 - 140 / 238, about 0.41, and squaring makes that
            // 0.17.
            float focus = slot == marker ? 1f : 1f - Maths.Clamp01((MathF.Abs(y) - faceExtent) / (focusFalloffSlots * stride));
            tile.Body.Position = new Vector2(0f, y);
            tile.ApplyFocus(focus * focus, focusScale, edgeFade, tileScale);
        }
    }

    void ReportCrossings()
    {
        (int previous, lastCrossedSlot) = (lastCrossedSlot, MarkerSlot(offset));
        // After a jump or a long frame just the last few faces are reported: from slot 10 to 40
        // that is 37 to 40. Moving backwards reports none.
        for (int slot = Math.Max(previous, lastCrossedSlot - MostCrossings) + 1; slot <= lastCrossedSlot; slot++)
            FaceCrossed?.Invoke(Spinning ? Maths.Clamp01(1f - (float)(winnerSlot - slot) / spinSlotSpan) : 0f);
    }
}
