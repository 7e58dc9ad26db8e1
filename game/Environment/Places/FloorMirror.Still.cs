using Vantor.Car.Look;

namespace Vantor.Environment;

public sealed partial class FloorMirror
{
    /// <summary>What the floor mirrors in a single picture. Finish it before the picture is begun.</summary>
    public sealed class Still : IDisposable
    {
        // A little less than half, or its sides could be powers of two, for which a driver makes the floor's machine code once more.
        const float Share = 0.49f;

        readonly RenderTexture picture;
        readonly Camera below;
        readonly CarDetail car;
        Graphics.Exposure? exposure;

        public Still(Camera eye, float floorY, CarDetail car)
        {
            this.car = car;
            below = new Node("Mirror").Add(new Camera { Enabled = false, Target = Fit(ref picture, eye, Share) });
            StandBelow(below, eye, floorY);
            exposure = new Graphics.Exposure(below);
        }

        /// <summary>Goes on for about so long. Once it is done, which it answers, floors show it.</summary>
        public bool Draw(double milliseconds)
        {
            Shader.Globals.Set(PictureId, picture);
            if (exposure == null) return true;
            CarDetailLevel shown = car.Level;
            car.Level = CarDetailLevel.Middle;
            if (exposure.Step(milliseconds)) exposure = null;
            car.Level = shown;
            return exposure == null;
        }

        public void Dispose()
        {
            below.Node.DestroyNow();
            picture.DestroyNow();
        }
    }
}
