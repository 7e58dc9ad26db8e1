using System.Diagnostics;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

sealed partial class PreviewRig
{
    /// <summary>One picture while it is drawn, which takes a few frames when the driver meets a car or a set for the first time.</summary>
    sealed class Shot(PreviewRig rig, CarController_V2 car, Place? set, UsedStageLook look) : IDisposable
    {
        readonly Graphics.Exposure picture = new(rig.Camera, isSmooth: true);
        readonly FloorMirror.Still? mirror = set is { Mirrors: true } ? new(rig.Camera, set.Node.Position.Y, car.Node.Get<CarDetail>()!) : null;

        // A sky shows itself to every camera, so the set stands only while the picture is drawn.
        public bool Expose()
        {
            set?.Node.Active = true;
            bool isDone = ExposeSome();
            set?.Node.Active = false;
            return isDone;
        }

        public void Dispose() => mirror?.Dispose();

        bool ExposeSome()
        {
            using var lighting = set == null
                ? new PhotoLighting().Begin(rig.settings.atmosphere, rig.settings.ambientColor)
                : new PhotoLighting().Begin(set.atmosphere, rig.settings.showroomAmbientColor);
            if (set != null)
            {
                if (set == rig.showroom) StageReflections.BindDealer(1f);
                else StageReflections.Bind(look, 1f);
                StageReflections.SetFloor(set.Node.Position.Y);
            }
            // The one draw that runs over comes on top of it.
            double most = RuntimeCarPreviewService.PartMilliseconds;
            long began = Stopwatch.GetTimestamp();
            if (mirror != null && !mirror.Draw(most)) return false;
            double left = most - Stopwatch.GetElapsedTime(began).TotalMilliseconds;
            return left > 0 && picture.Step(left);
        }
    }
}
