/*
 * Turns the chosen symbol into a mesh fitted to the node's local rect. Simple symbols go to
 * polygon helpers, while pins and cards take a MarkerOutline, wrap it in Placed and lay copies of
 * it at several offsets as loops of vertices. JoinLoops stitches neighbouring loops into bands,
 * and CloseFirstLoop fills the area within the first. Both count from the start of the mesh, so a
 * pin or card must be the first thing in it.
 */
namespace Vantor.UI.Widgets;

/// <summary>Draws one of the shapes of which the city map's pins and cards are made.</summary>
public sealed partial class MapMarkerGraphic : Graphic
{
    const float EdgeFeather = 1.6f;

    [Authored] Symbol symbol;
    [Authored] Color rimColor = new(0.3f, 0.8f, 0.9f);
    [Authored] PinShape pinShape;
    [Authored] CardCorners cardCorners;
    [Authored] float cornerRadius = 24f, outset, ringWidth = 6f, cornerSize = 30f;

    /// <summary>
    /// The numbers jump to 10 and 20, so Disc is 11 and PinGlow 26; BuildMesh draws nothing for a
    /// number in the gaps.
    /// </summary>
    public enum Symbol
    {
        Pointer, EventPlate = 10, Disc, Halo, RequirementPlate, RoundedCard,
        PinFill = 20, PinRing, CardFill, CardRing, CardShade, SlantTag, PinGlow,
    }

    /// <summary>
    /// MarkerOutline uses these values as array indices, so they must run from zero without gaps. A
    /// member without an arm of its own in BuildPin gets the house.
    /// </summary>
    public enum PinShape { Shield, Hexagon, Circle, Ticket, Beginner, Bubble, Rosette, House, TaillessBubble }

    public enum CardCorners { Round, Hexagon, Shield, Ticket, Beginner, Bubble, Medal, House }

    public PinShape Shape { get => pinShape; set => Change(ref pinShape, value); }
    public CardCorners Corners { get => cardCorners; set => Change(ref cardCorners, value); }
    public float Outset { get => outset; set => Change(ref outset, value); }
    public Color RimColor { get => rimColor; set => Change(ref rimColor, value); }

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect box = Rect.Local;
        float side = MathF.Min(box.Width, box.Height);
        switch (symbol)
        {
            case Symbol.Pointer: mesh.Fill([new Vector2(box.Center.X, box.YMin), box.Max, new Vector2(box.XMin, box.YMax)], Color); break;
            case Symbol.EventPlate: AddPlate(mesh, box.Center, 0.5f * side, 0.445f * side, stretch: 0f); break;
            case Symbol.RequirementPlate:
                // Radius and stretch add up to half the width: a box of 100 by 40 gives 20 and 30.
                // It has to be at least as wide as high.
                AddPlate(mesh, box.Center, box.Height / 2f, box.Height / 2f - 2f, (box.Width - box.Height) / 2f);
                break;
            case Symbol.Disc: UiVectorMesh.AddDisc(mesh, box.Center, 0.5f * side, Color, Segments); break;
            case Symbol.Halo: AddBand(mesh, box.Center, 0.37f * side, 0.5f * side, stretch: 0f, Color); break;
            case Symbol.RoundedCard: AddRoundedCard(mesh, box, MathF.Min(cornerRadius, side / 2f)); break;
            case Symbol.PinFill: AddFill(mesh, Pin(box), box.Center + Vector2.Up * 18f * side / MarkerOutline.PinBox); break;
            case Symbol.CardFill: AddFill(mesh, Card(box), box.PointAt(new Vector2(0.5f, 0.65f))); break;
            case Symbol.PinRing: AddRing(mesh, Pin(box)); break;
            case Symbol.CardRing: AddRing(mesh, Card(box)); break;
            case Symbol.PinGlow: AddGlow(mesh, Pin(box)); break;
            case Symbol.CardShade: AddShade(mesh, box); break;
            case Symbol.SlantTag:
                // The backing goes first, to lie under the tag, and leans by the ungrown height,
                // so that the slanted sides of both stay parallel.
                if (outset > 0f) AddSlant(mesh, box.Grown(outset), 0.33f * box.Height, rimColor);
                AddSlant(mesh, box, 0.33f * box.Height, Color);
                break;
        }
    }

    /// <summary>
    /// Pins are traced about zero in a fixed square, so everything scales with the box, outset and
    /// feather included: a side of 68 halves them.
    /// </summary>
    Placed Pin(Rect box) => new(MarkerOutline.OfPin(pinShape), box.Center, MathF.Min(box.Width, box.Height) / MarkerOutline.PinBox);

    /// <summary>
    /// A card is traced in the box's own coordinates and needs no move or scaling, so its outset
    /// stays in local units.
    /// </summary>
    Placed Card(Rect box) => new(MarkerOutline.OfCard(cardCorners, box, cornerSize), Vector2.Zero, 1f);

    /// <summary>
    /// The outline has the rim's colour and the heart the main one, which makes a gradient between
    /// them. Joining must come before the hub is added: two loops of 30 points and a hub make 61
    /// vertices, and JoinLoops would look for a third loop.
    /// </summary>
    void AddFill(UiMesh mesh, Placed shape, Vector2 heart)
    {
        shape.AddLoop(mesh, outset, rimColor);
        shape.AddLoop(mesh, outset + EdgeFeather, rimColor.WithAlpha(0f));
        shape.JoinLoops(mesh);
        shape.CloseFirstLoop(mesh, heart, Color);
    }

    /// <summary>
    /// Four loops from the outside in, the middle two solid and the middle of the shape left open.
    /// With no outset and a width of 6 they lie at 1.6, 0, -6 and -7.6.
    /// </summary>
    void AddRing(UiMesh mesh, Placed shape)
    {
        shape.AddLoop(mesh, outset + EdgeFeather, Color.WithAlpha(0f));
        shape.AddLoop(mesh, outset, Color);
        shape.AddLoop(mesh, outset - ringWidth, Color);
        shape.AddLoop(mesh, outset - ringWidth - EdgeFeather, Color.WithAlpha(0f));
        shape.JoinLoops(mesh);
    }

    /// <summary>
    /// Serves pins alone: the hub is the shape's Centre, which for a card is the origin of
    /// coordinates and not its middle.
    /// </summary>
    void AddGlow(UiMesh mesh, Placed shape)
    {
        shape.AddLoop(mesh, outset, Color);
        shape.AddLoop(mesh, outset, Color.Faded(0.4f), spread: 0.33f * ringWidth);
        shape.AddLoop(mesh, outset, Color.WithAlpha(0f), spread: ringWidth);
        shape.JoinLoops(mesh);
        shape.CloseFirstLoop(mesh, shape.Centre, Color);
    }

    readonly record struct Placed(MarkerOutline Outline, Vector2 Centre, float Scale)
    {
        /// <param name="spread">Further out still, with the corners rounded off.</param>
        public void AddLoop(UiMesh mesh, float outset, Color color, float spread = 0f)
        {
            for (int i = 0; i < Outline.Count; i++)
                mesh.Add(Centre + (Outline.At(i, outset) + Outline.NormalAt(i) * spread) * Scale, color);
        }

        public void JoinLoops(UiMesh mesh)
        {
            int count = Outline.Count;
            // Stops at the last loop, which has none after it; every loop must hold exactly Count
            // vertices, in the same order.
            for (int first = 0; first + count < mesh.VertexCount; first += count)
                for (int i = 0; i < count; i++)
                    mesh.AddQuad(first + i, first + count + i, first + count + (i + 1) % count, first + (i + 1) % count);
        }

        public void CloseFirstLoop(UiMesh mesh, Vector2 heart, Color color)
        {
            int hub = mesh.Add(heart, color);
            for (int i = 0; i < Outline.Count; i++) mesh.AddTriangle(hub, i, (i + 1) % Outline.Count);
        }
    }
}
