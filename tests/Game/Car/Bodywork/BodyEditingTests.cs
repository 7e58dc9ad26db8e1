/*
 * Pulls at the feature lines of car bodies through an EditSession and checks what comes of it:
 * sound faces, mirrored sides, limits, undo and picking by camera. Edit loads a car, keeps its
 * Resident in the body field and opens a session on that body's state, so a test sees each pull
 * both through the session and through body.State. Pull is one whole stroke, from Begin through
 * Translate to End. A later call to Edit replaces the body field.
 */
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

/// <summary>Pulling at the lines of real bodies.</summary>
public class BodyEditingTests : SceneTest
{
    const int Undos = 4;

    Resident body;

    /// <summary>
    /// Returns null for a car without a sculptable body, and callers that go through all cars skip
    /// it. Warm must come before the session, which works on body.State.
    /// </summary>
    EditSession Edit(string car)
    {
        body = BodySculptApplicator.Find(Assets.Load<Template>("CarModels/" + car).Instantiate());
        if (body == null) return null;
        Assert.True(BodySculptApplicator.Warm(body));
        return new EditSession(BodySculptEditingLibrary.Load(body.Rig), body.State, Undos);
    }

    static int LineOf(EditSession session, string name) => Array.FindIndex(session.Asset.features, feature => feature.name == name);

    void Pull(EditSession session, int feature, Vector3 by, float radius = float.MaxValue)
    {
        Feature line = session.Asset.features[feature];
        // The stroke grabs the middle vertex of the line at its unpulled position. The default
        // radius sets no practical limit on the reach.
        session.Begin(feature, line.vertices.Length / 2, session.Asset.vertices[line.vertices[line.vertices.Length / 2]].position, radius);
        session.Translate(by);
        session.End();
    }

    /// <summary>However hard it is pulled, each body can be stored again, and no face of it turns over.</summary>
    [Fact]
    public void NoPullTearsABody()
    {
        Vector3[] ways = [Vector3.Right, Vector3.Left, Vector3.Up, Vector3.Down, Vector3.Forward, Vector3.Back, new(3, 2, -3)];
        int bodies = 0;
        foreach (string car in Assets.PathsIn("CarModels").Select(Path.GetFileName))
        {
            if (Edit(car) is not { } session) continue;
            bodies++;
            // Three strokes for each line. Steps of five spread them over the body, while
            // direction and radius (0, .3 or .6) change on cycles of seven and three, so that the
            // combinations vary.
            for (int i = 0; i < 3 * session.Asset.features.Length; i++)
                Pull(session, i * 5 % session.Asset.features.Length, ways[i % ways.Length], radius: i % 3 * .3f);
            Assert.True(BodySculptApplicator.TryEncode(body, out _), car);
            Assert.False(body.State.IsStock);
            int turned = session.Asset.triangles.Count(triangle => HasTurned(session, triangle));
            // A few turned faces are tolerated, one in 500 with the division rounded down: 1200
            // triangles allow two, fewer than 500 allow none.
            Assert.True(turned <= session.Asset.triangles.Length / 500, $"{car}: {turned} faces");
        }
        // Without this count the test would pass if no body were found at all.
        Assert.True(bodies >= 8, $"{bodies}");
    }

    static bool HasTurned(EditSession session, ProxyTriangle triangle)
    {
        SurfaceVertex[] points = session.Asset.vertices;
        Vector3 Face(Func<SurfaceVertex, Vector3> at) =>
            Vector3.Cross(at(points[triangle.b]) - at(points[triangle.a]), at(points[triangle.c]) - at(points[triangle.a]));
        Vector3 before = Face(point => point.position), after = Face(point => point.Evaluate(session.State.Values));
        // Faces with almost no area are left out, as their direction means little. A cosine below
        // -.1 means that the face swung by more than about 96 degrees.
        return before.Length() > 1e-5f && Vector3.Dot(before.Normalized(), after.Normalized()) < -.1f;
    }

    [Fact]
    public void ThePulledSideLeadsAndTheOtherFollowsIfWanted()
    {
        EditSession session = Edit("Citizen");
        int right = LineOf(session, "Front arch right"), left = LineOf(session, "Front arch left");
        int control = session.Asset.features[right].controls[2], twin = body.Rig.controls[control].mirror;
        Assert.Contains(twin, session.Asset.features[left].controls);
        Pull(session, right, new(.02f, 0, 0));
        // The twin gets the same pull with X negated, so both arches move outwards.
        Assert.True(body.State.Get(control).X > .015f && body.State.Get(twin).X < -.015f);
        // Resetting the left line alone brings the whole body back to stock, because Mirror is
        // still on.
        session.ResetFeature(left);
        Assert.True(body.State.IsStock);

        session.Mirror = false;
        Pull(session, right, new(.02f, 0, 0));
        Assert.True(body.State.Get(control).X > .015f && body.State.Get(twin).X > -.005f);

        // Five metres is far beyond any arch, so at least one control must end within a millimetre
        // of its limit.
        Pull(session, right, new(5, 0, 0));
        Assert.True(session.HitLimit);
        Assert.Contains(session.Asset.features[right].controls, id => body.Rig.controls[id].positiveRadius.X - body.State.Get(id).X < .001f);
    }

    [Fact]
    public void OnlyTheLatestPullsCanBeUndone()
    {
        EditSession session = Edit("Citizen");
        int committed = 0;
        session.Committed += () => committed++;
        int roof = LineOf(session, "Roof");
        // A stroke that moves nothing is not committed and leaves nothing to undo.
        Pull(session, roof, Vector3.Zero);
        Assert.Equal((0, false), (committed, session.CanUndo));
        for (int i = 0; i < Undos + 2; i++) Pull(session, roof, new(0, .004f, 0));
        int undone = 0;
        for (; session.CanUndo; undone++) session.Undo();
        // Six pulls were made but only the last four can be undone, so the first two remain and
        // the body is not stock.
        Assert.Equal((Undos, false), (undone, body.State.IsStock));
        session.Redo();
        // Three undone pulls are still waiting after the one Redo; a new pull drops them.
        Pull(session, roof, new(0, -.01f, 0));
        Assert.False(session.CanRedo);

        session.Begin(roof, 0, Vector3.Zero, 1);
        Vector4[] before = session.State.Values.ToArray();
        // The NaN step must leave no trace, and Cancel must bring back the exact values from
        // before Begin. While the stroke is open, undo is refused although earlier pulls are on
        // record.
        session.Translate(new(0, float.NaN, 0));
        session.Translate(new(0, .02f, 0));
        Assert.False(session.CanUndo);
        session.Cancel();
        Assert.Equal(before, session.State.Values.ToArray());
    }

    /// <summary>Every line of every car can be found from some side, and none through the car.</summary>
    [Fact]
    public void LinesArePickedWhereTheyAreSeen()
    {
        var camera = new Node("Camera").Add(new Camera());
        List<string> lost = [];
        foreach (string car in Assets.PathsIn("CarModels").Select(Path.GetFileName))
        {
            if (Edit(car) is not { } session) continue;
            var picker = new FeaturePicker(session);
            Feature[] lines = session.Asset.features;
            HashSet<int> found = [];
            for (int heading = 0; heading < 360; heading += 15)
            {
                Vector3 from = Turn.AboutUp(heading) * new Vector3(0, heading % 30 == 0 ? 1.2f : 2.4f, 6);
                camera.Node.SetPose(from, Turn.Look(new Vector3(0, .6f, 0) - from));
                foreach (Feature line in lines)
                {
                    Vector3 middle = session.Asset.vertices[line.vertices[line.vertices.Length / 2]].position;
                    Vector2 pixel = camera.WorldToScreen(body.Node.PointToWorld(middle)).XY;
                    if (!picker.Pick(camera, body.Node, pixel, 6, out FeatureHit hit)) continue;
                    found.Add(hit.Feature);
                    // A hit counts as through the car if it lies well out on the side away from
                    // the camera. The camera must itself be over 2.5 m to one side: heading 15
                    // gives about 1.6 and is not judged, heading 30 gives 3 and is.
                    bool isAcross = hit.Position.X * from.X < 0 && Math.Abs(hit.Position.X) > .75f && Math.Abs(from.X) > 2.5f;
                    Assert.False(isAcross, $"{car} from {heading}: {lines[hit.Feature].name}");
                }
            }
            lost.AddRange(lines.Index().Where(line => !found.Contains(line.Index)).Select(line => $"{car}: {line.Item.name}"));
            // The car must go before the next one is loaded, or the two would stand in the same
            // place.
            body.Node.Root.DestroyNow();
        }
        Assert.Empty(lost);
    }
}
