/*
 * Dresses generated rivals in their authored look and checks that the front and rear arches were
 * pulled out as far as the wheels moved, up to the limit of the arch's control.
 */
using Vantor.AI;
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public class ArchWideningTests : SceneTest
{
    /// <summary>A local's stance moves the wheels out by up to a tyre's width.</summary>
    [Theory]
    [InlineData("Falcon"), InlineData("Nightcall"), InlineData("Citizen")]
    public void TheArchesOfAFastLocalFollowTheWheelsAsFarAsTheyGo(string model)
    {
        var driver = new BotDriverDefinition();
        driver.ConfigureGeneratedRuntime(RivalGenerator.CreateFromSeed(1, 1, ContentRegistry.GetCarById(model)));
        // The modelled wheel positions must be read before ApplyAuthoredLook, which moves the
        // wheels.
        var car = driver.PreferredCar.Model.Instantiate<CarController_V2>();
        (string Arch, WheelController Wheel, float Modelled)[] axles =
        [
            ("Front arch right 3", car.FrontRightWheel, car.FrontRightWheel.Anchor.LocalPosition.X),
            ("Rear arch right 3", car.RearRightWheel, car.RearRightWheel.Anchor.LocalPosition.X),
        ];
        BotCarDress.ApplyAuthoredLook(car, driver, driver.PreferredCar);

        Resident body = BodySculptApplicator.Find(car.Node);
        Assert.True(BodySculptApplicator.TryEncode(body, out _), "The garage would refuse this shape.");
        foreach (var (arch, wheel, modelled) in axles)
        {
            int crown = Array.FindIndex(body.Rig.controls, control => control.name == arch);
            float outwards = wheel.Anchor.LocalPosition.X - modelled;
            Assert.InRange(outwards, .05f, .2f);
            // The arch stops at its control's limit: wheels 0.12 out with a limit of 0.08 expect
            // 0.08, while wheels 0.06 out expect 0.06.
            Assert.Equal(MathF.Min(outwards, body.Rig.controls[crown].positiveRadius.X), body.State.Get(crown).X, .005f);
        }
    }
}
