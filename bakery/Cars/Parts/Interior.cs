/*
 * Builds the cabin's inside from the finished skin and the body's shape. Build puts the lining,
 * seat and dashboard into a half mesh, mirrors it, and only then adds the steering wheel and the
 * screen's mirror block, which must not be doubled. Heights of seat, dashboard and wheel are
 * measured from belt, the shoulder height taken once at construction.
 */
namespace Vantor.Bakery.Cars;

/// <summary>Dark shapes to be seen through the glass: seats, dashboard, steering wheel and the lining of roof and pillars.</summary>
public sealed class Interior(CarText text, BodyShape body, CabinShape cabin, CarVersion version)
{
    const float SeatX = .33f;

    readonly float belt = (float)body.ShoulderAt(Math.Max(text['M'], text['D'])).Y;

    public CarMesh Build(Skin skin)
    {
        var half = new CarMesh();
        Lining(half, skin);
        // The furthest forward of three limits wins, since z grows towards the nose.
        float seat = (float)Math.Max(text['B'] - .58, Math.Max(text['D'] + .05, text['E'] + .2));
        Seat(half, seat);
        float dash = (float)cabin.Wall(CabinShape.FrontPillar, 0).Z;
        half.Box(new(0, belt - .15f, dash - .2f), new(.6f, (float)body.PlainDeckHeight(.6, dash - .1) - .01f, dash), Finish.Black);

        var whole = half.BothSides();
        var wheel = new CarMesh();
        // The profile ends on the point it began with, which closes the diamond section into a
        // ring.
        wheel.Lathe([new(0, .175f), new(.015f, .16f), new(0, .145f), new(-.015f, .16f), new(0, .175f)], version.Steps(10), Finish.Black);
        var raked = Matrix4x4.CreateRotationY(MathF.PI / 2) * Matrix4x4.CreateRotationX(.4f);
        // The wheel stays at least .3 behind the dashboard's front and at most .7 ahead of the
        // seat.
        whole.Add(wheel, raked * Matrix4x4.CreateTranslation(SeatX, belt - .05f, Math.Min(dash - .3f, seat + .7f)));

        Vector3 screenTop = cabin.Wall(0, .9);
        whole.Box(screenTop + new Vector3(-.11f, -.1f, -.06f), screenTop + new Vector3(.11f, -.04f, -.04f), Finish.Dark);
        return whole;
    }

    void Lining(CarMesh half, Skin skin)
    {
        const float thickness = .02f;
        var solid = skin.Faces.Where(face => face.Shell == cabin && face.Region.Finish.Layer != Layer.Glass);
        var lining = new ThinnedSkin(solid, new Region(Finish.Dark));
        lining.ThinTo(version.Steps(130));
        // Corners are taken in reverse order so that the triangles face into the cabin, and moved
        // in along their normals to lie clear of the outer skin.
        foreach (var triangle in lining.Triangles)
            half.Fan([.. triangle.Corners.Reverse().Select(corner => corner.Vertex.Position - corner.Normal * thickness)], Finish.Dark);
    }

    void Seat(CarMesh half, float z)
    {
        var cloth = text.Required("cabin").FinishOr("seats", Finish.Trim(0x3A3E4A, 0));
        // The backrest ends .09 below the roof, measured a little behind the seat, and is never
        // taller than .27 above the belt.
        float top = Math.Min(.27f, (float)cabin.Top(new Point(SeatX, 0, z - .1)).Y - belt - .09f);
        Vector3[] Section(float height, float halfWidth)
        {
            // The back leans by .28 of its height: a section .25 up stands .07 further back.
            var middle = new Vector3(SeatX, belt + height, z - height * .28f);
            return [middle + new Vector3(-halfWidth, 0, .06f), middle + new Vector3(halfWidth, 0, .06f),
                middle + new Vector3(halfWidth * .8f, 0, -.04f), middle + new Vector3(-halfWidth * .8f, 0, -.04f)];
        }
        Vector3[][] headrest = [Section(top * .42f, .12f), Section(top * .9f, .11f), Section(top, .07f)];
        half.Loft([Section(-.15f, .22f), Section(top * .2f, .22f), .. headrest], cloth);
    }
}
