/*
 * Builds bevelled lettering and checks that thinning out its triangles keeps its size, then looks
 * at the car models to see that they wear the right badges in the right place.
 */
using Vantor.Bakery.Cars;
using Vantor.Car.Badges;

namespace Vantor.Tests.Car;

public sealed class BadgeTests : SceneTest
{
    static BeveledTextMeshBuilder.Settings Words(string text) => new(text, Assets.Load<Typeface>("Fonts/Oxanium-ExtraBold"));

    [Fact]
    public void Letters_keep_their_height_and_outline_when_they_are_thinned_out()
    {
        // Zero turns the thinning off and gives the full mesh to compare with.
        Mesh whole = BeveledTextMeshBuilder.Build(Words("VANTOR") with { TrianglesPerCharacter = 0 }, out _);
        Mesh thin = BeveledTextMeshBuilder.Build(Words("VANTOR"), out string report);
        // For six letters this is about 83 to 91 triangles each.
        Assert.InRange(thin.TriangleCount, 500, 545);
        Assert.Contains($"polygonized {whole.TriangleCount:N0}", report);
        Assert.True(Vector3.Distance(whole.Bounds.Size, thin.Bounds.Size) < .001f);
        Assert.True(thin.Bounds.Center.XY.Length() < 1e-6f);
        Assert.InRange(thin.Bounds.Size.Z, .0075f, .0083f);
        // Text of nothing but spaces has no outline to build and must throw.
        Assert.Throws<InvalidOperationException>(() => BeveledTextMeshBuilder.Build(Words("  "), out _));
    }

    [Fact]
    public void A_car_has_its_name_on_its_tail_in_one_chrome()
    {
        Node car = Assets.Load<Template>("CarModels/TR86").Instantiate();
        var badges = car.FindAllInChildren<BeveledTextBadge>();
        Assert.Equal(["TR86", "SLASHBACK", "16A-TC"], badges.Select(badge => badge.Text));
        // Distinct leaves one material only if the badges share it.
        Assert.Single(badges.Select(badge => badge.Node.Get<MeshRenderer>().Material).Distinct());
        // Each badge sits at the rear and faces backwards, to within about 45 degrees.
        Assert.All(badges, badge => Assert.True(badge.Node.Position.Z < -1.5f && badge.Node.Forward.Z < -.7f));
    }

    [Fact]
    public void Every_car_wears_the_engine_code_of_its_definition() => Assert.All(Assets.LoadAll<CarDefinition>("Cars"), car =>
        Assert.Contains(car.BadgeSpec, car.Model.Instantiate().FindAllInChildren<BeveledTextBadge>().Select(badge => badge.Text)));
}
