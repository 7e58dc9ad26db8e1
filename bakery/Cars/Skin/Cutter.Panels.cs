/*
 * Divides the painted skin into panels and doors, marks the lines of light along the body's edges
 * and sinks the cabin floor. Each step selects faces, has them cut along a function or an outline
 * and hands the result to Change, which swaps their regions. Where two panels overlap, the one
 * made later wins, so the order of calls counts. Doors take just what earlier steps left as
 * Panel.Body, and the piece counter is shared with the gaps that Apply cuts.
 */
namespace Vantor.Bakery.Cars;

public sealed partial class Cutter
{
    const double CabinFloorDepth = .13, ShortDeck = .28;
    const float ArchLipLight = .22f;

    void CutHighlights()
    {
        double size = text.Optional("edge").Numbers(0, .03, .03, .03)[1];
        // The band narrows in t as the edge size grows: a size of .03 gives .0045 / .03 = .15, so
        // light from Shoulder + .27 to Shoulder + .57. The cap of .25 also covers a size of 0.
        double halfWidth = Math.Min(.25, .0045 / size);
        double middle = body.Shoulder + .42;
        var rounding = skin.Select(face => face.Shell == body && !face.OnTop && face.T > body.Shoulder);
        var below = skin.Inside(rounding, vertex => vertex.T - middle - halfWidth);
        Change(skin.Inside(below, vertex => middle - halfWidth - vertex.T), region => region with { Highlight = 1 });
        foreach (var arch in body.Arches.Where(_ => version.IsNear))
        {
            double ArchEdge(SkinVertex vertex) => arch.Distance(vertex.Position) - arch.Lip;
            Change(skin.Inside(Beside(arch), ArchEdge), region => region with { Highlight = ArchLipLight });
        }
    }

    void CutPanels()
    {
        double[] bumpers = text.Optional("bumpers").Numbers(0, 2, 2);
        MakePanel(Below(bumpers[0], z => z > text['F']), Panel.FrontBumper);
        MakePanel(Below(bumpers[1], z => z < text['R']), Panel.RearBumper);
        MakePanel(Below(SillRail, z => z < text['F'] && z > text['R']), Panel.Sill);
        CutLid(text.Optional("bonnet"), Panel.Bonnet, text['N'], text['A'] - .3);
        CutLid(text.Optional("boot"), Panel.Boot, text['T'], text['E'] + .3);
        if (text['E'] - text['T'] < ShortDeck) CutHatch(text.Optional("boot"));

        // The roof gets a panel but no piece number of its own, so it does not go through
        // MakePanel.
        var roof = skin.Select(face => face.Shell == cabin && face.T > 1);
        Change(roof, region => region with { Panel = Panel.Roof });
    }

    double SillRail => text.Optional("sill").Numbers(0, 1)[0];

    /// <summary>
    /// The rail is a function over vertices, but the stretch along z is judged by face centres, so
    /// a panel's ends follow the borders of faces.
    /// </summary>
    List<SkinFace> Below(double rail, Func<double, bool> along) =>
        skin.Inside(skin.Select(face => face.Shell == body && !face.OnTop && along(face.Centre.Z)), vertex => vertex.T - rail);

    /// <summary>A bonnet or boot lid: it reaches from a rail at the car's end to under the cabin.</summary>
    void CutLid(CarStatement lid, Panel panel, double end, double inner)
    {
        double[] half = lid.Numbers("half", .52, .62);
        double rail = lid.Number("from", body.Shoulder + .9);
        // Runs from 0 at the car's end to 1 under the cabin for either lid, as both differences
        // change sign together: with end 2 and inner .5, z = 1.25 gives -.75 / -1.5 = .5, where
        // half widths of .52 and .62 make .57.
        double Share(Point place) => (place.Z - end) / (inner - end);

        // Share < 1 also keeps out the other end of the car, and the slack of 1 in t lets in faces
        // that the rail may cross.
        var faces = skin.Select(face => face.Shell == body && Share(face.Centre) < 1 && face.T > rail - 1);
        faces = skin.Inside(faces, vertex => rail - vertex.T);
        MakePanel(skin.Inside(faces, vertex => vertex.Position.X - double.Lerp(half[0], half[1], Share(vertex.Position))), panel);
    }

    /// <summary>Behind a fastback's rear window hardly any deck is left for a lid, so it goes on round the glass, up to the roof.</summary>
    void CutHatch(CarStatement boot)
    {
        double[] half = boot.Numbers("half", .52, .62);
        // The same line as the boot lid's side in CutLid, so that the hatch carries on where the
        // lid stops.
        double Beyond(Point place) => place.X - double.Lerp(half[0], half[1], (place.Z - text['T']) / (text['E'] + .3 - text['T']));
        double AboveDeck(Point place) => place.Y - body.PlainDeckHeight(place.X, place.Z);
        Point Foot(double s) => cabin.Wall(s, Profile.Root(-.1, .5, t => AboveDeck(cabin.Wall(s, t))));

        // One bisection runs inside another: for each s tried, Foot first finds the t at which the
        // cabin wall meets the deck. The result is the s, behind the rear pillar, at which that
        // foot is as far out as the lid's side.
        double side = Profile.Root(CabinShape.RearPillar, cabin.Length, s => Beyond(Foot(s)));
        MakePanel(skin.Inside(skin.Select(face => face.Shell == cabin && face.T < 1), vertex => side - vertex.S), Panel.Boot);
    }

    void MakePanel(List<SkinFace> faces, Panel panel)
    {
        // Numbers start at 1, and 0 stands for no piece of its own.
        int piece = version.IsNear ? ++pieces : 0;
        Change(faces, region => region with { Panel = panel, Piece = piece });
    }

    void CutDoors()
    {
        var chart = Chart.Side(body);
        foreach (var door in text.All("door"))
        {
            var outline = Outline.Read(door, chart.FromText)[0];
            int piece = ++pieces;
            // Limiting the cut to Panel.Body makes a door stop at the sill and the lids, so
            // CutPanels has to run first.
            Change(outline.CutFrom(skin, chart, face => face.Region.Panel == Panel.Body), region => region with { Piece = piece });

            // In the side chart x is the car's z, so Min.X is the door's rearmost edge: an edge at
            // -.4 puts the handle from -.31 to -.16.
            float back = (float)door.Number("handle", outline.Min.X + .09);
            float height = (float)(body.ShoulderAt(back).Y - door.Number("down", .1));
            var handle = Outline.Box(new(back, height - .015f), new(back + .15f, height + .015f), .014f);
            var finish = door.FinishOr("of", Finish.Black);
            Change(handle.CutFrom(skin, chart), _ => new Region(finish) { Depth = -.009f });
        }
    }

    /// <summary>Under the cabin the deck becomes a dark tub, from which seats and dashboard rise.</summary>
    void CutCabinFloor()
    {
        const float margin = .015f;
        var foot = Profile.Divide(0, cabin.Length, 30).Select(s => ((Vector3)cabin.Wall(s, 0)).XZ).ToList();
        // The foot runs round the right half only, so its points are mirrored and reversed to
        // close the loop. Both end points lie on the centre line and are left out of the mirror
        // image: 31 + 29 = 60 corners.
        var whole = new Outline(foot.Concat(foot[1..^1].Select(place => place.WithX(-place.X)).Reverse()).Select(place => (place, 0f)));
        var floor = whole.Grown(-margin).CutFrom(skin, Chart.FromAbove(face => face.Shell == body && face.OnTop));
        Change(floor, _ => new Region(Finish.Dark) { Depth = version.IsFar ? 0 : (float)CabinFloorDepth, Wall = Finish.Cloth });
    }
}
