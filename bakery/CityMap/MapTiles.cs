/*
 * Paints two repeating textures, each from its own random stream, so the same seed gives the same
 * picture. Trees stamps 1280 trees one after another and keeps, for each painted texel, how far
 * below it the foot of its tree lies, which settles what hides what without sorting; Conifer and
 * Crown give it the shapes. Windows fills in the lit panes floor by floor, and MapParts.Face
 * scales that picture onto walls by WindowTileMetres.
 */
namespace Vantor.Bakery.CityMap;

/// <summary>The two pictures that repeat: a forest as the map's camera sees it, and a wall of windows.</summary>
public static class MapTiles
{
    // The land's shader has the same two numbers.
    const int TreeTileMetres = 512, TallestTree = 32;

    static readonly Color Gold = Color.FromRgb(0xFFC050);

    /// <summary>
    /// One window is 4.6 by 5.6 metres. The 64 must stay equal to Count in Windows, or the panes
    /// change size on the walls.
    /// </summary>
    public static readonly Vector2 WindowTileMetres = new(64 * 4.6f, 64 * 5.6f);

    /// <summary>Red: the side that the moon lights. Green: the tree's lot. Blue: cover. Alpha: height above its foot.</summary>
    public static Texture Trees(int seed)
    {
        const int Size = 1024, Columns = 32, Rows = 40;
        const float TexelsAMetre = (float)Size / TreeTileMetres;
        var chance = new Xorshift(Noise.Hash(seed, 4));
        var tile = new Texture(Size, Size, mips: Mips.Authored) { Wrap = TextureWrap.Repeat, DrawnOnly = true };
        Span<Color32> texels = tile.Edit<Color32>();
        texels.Fill(new Color32(128, 128, 0, 0));
        var feet = new float[Size * Size];
        for (int tree = 0; tree < Columns * Rows; tree++)
        {
            int row = tree / Columns;
            // Odd rows shift by half a column. Rows lie 25.6 texels apart and trees are about 25
            // to 58 high, so they overlap.
            float footX = (tree % Columns + row % 2 * 0.5f + chance.Range(-0.4f, 0.4f)) * Size / Columns;
            float footY = (row + chance.Range(-0.5f, 0.5f)) * Size / Rows, lot = chance.Next01();
            bool round = lot < 0.3f;
            float height = chance.Range(19f, 29f) * TexelsAMetre * (round ? 0.66f : 1f), half = height * (round ? 0.58f : 0.43f);
            for (int y = (int)footY - 3; y < footY + height + 3; y++)
            {
                for (int x = (int)(footX - half) - 5; x < footX + half + 5; x++)
                {
                    // The mask wraps trees over the edges, negative coordinates too; it works only
                    // while Size is a power of two.
                    int texel = (y & (Size - 1)) * Size + (x & (Size - 1));
                    float up = (y - footY) / height, aside = (x - footX) / half;
                    var (inside, light) = round ? Crown(aside, up, lot) : Conifer(aside, up);
                    float cover = Maths.Clamp01(inside * half + 0.5f), before = texels[texel].B / 255f;
                    // The lower foot is nearer. Unwrapped y keeps this right across the seam: at
                    // texel row 6, a foot at 1010 gives 1010 - 1030 = -20 and beats a foot at 2,
                    // which gives -4.
                    bool nearer = before == 0f || footY - y < feet[texel];
                    // Up to 3 texels outside a tree still take its light and lot at cover 0, but
                    // only where nothing is covered yet, so that filtered edges don't mix in the
                    // grey fill.
                    if (inside * half < -3f || (cover < 0.5f ? before > 0f : !nearer && before >= 0.5f)) continue;
                    feet[texel] = footY - y;
                    texels[texel] = new Color(light, lot, MathF.Max(cover, before), (y - footY) / TexelsAMetre / TallestTree);
                }
            }
        }
        tile.FillLevels();
        return tile;
    }

    /// <summary>64 by 64 windows. Floors tend to be lit or dark as a whole, so that far towers keep their stripes.</summary>
    public static Texture Windows(int seed)
    {
        const int Count = 64, Texels = 8;
        var chance = new Xorshift(Noise.Hash(seed, 5));
        var tile = new Texture(Count * Texels, Count * Texels, mips: Mips.Authored) { Wrap = TextureWrap.Repeat, DrawnOnly = true };
        Span<Color32> texels = tile.Edit<Color32>();
        for (int floor = 0; floor < Count; floor++)
        {
            var (share, colour) = (0f, Color.Black);
            for (int window = 0; window < Count; window++)
            {
                // A new run of windows starts with a chance of 0.16, about every sixth window; its
                // share then decides each pane.
                if (window == 0 || chance.Next01() < 0.16f)
                    (share, colour) = (chance.Next01() < 0.3f ? 0.95f : 0.12f, chance.Next01() < 0.2f ? MapParts.Cold : Gold);
                if (chance.Next01() > share) continue;
                for (int y = 3; y < 7; y++) texels.Slice((floor * Texels + y) * tile.Width + window * Texels + 1, 6).Fill(colour);
            }
        }
        tile.FillLevels();
        return tile;
    }

    // Three skirts. Both shapes answer how far inside a point lies, in half widths, and its light.
    static (float Inside, float Light) Conifer(float aside, float up)
    {
        // Each skirt is widest at its bottom. At up 0.5 and aside -0.2, skirt is 0.51 and width
        // 0.45, so the point lies 0.25 inside.
        float skirt = Maths.Repeat(Maths.Clamp01(up) * 3f + aside * aside * 0.3f, 1f), width = (1f - up) * (1.08f - 0.36f * skirt);
        float tier = MathF.Floor(Maths.Clamp(up * 3f + aside * aside * 0.3f, 0f, 2.9f)) / 2f;
        float light = aside < width * (0.25f - 0.5f * skirt) ? 0.3f + 0.7f * tier : 0.32f * tier;
        return (MathF.Min(width - MathF.Abs(aside), up * 3f - aside * aside * 0.3f), light);
    }

    /// <summary>
    /// A disc with seven lumps, turned by the lot. Its radius stays below 0.99, within the box that
    /// Trees scans.
    /// </summary>
    static (float Inside, float Light) Crown(float aside, float up, float lot)
    {
        var offset = new Vector2(aside, up * 2f - 1f);
        float lumps = 0.07f * MathF.Sin(MathF.Atan2(offset.Y, offset.X) * 7f + lot * 90f);
        float fromLight = Vector2.Distance(offset, new(-0.35f, 0.5f)) - lumps * 2f;
        return (0.92f + lumps - offset.Length(), fromLight < 0.6f ? 0.9f : fromLight < 1.05f ? 0.45f : 0.05f);
    }
}
