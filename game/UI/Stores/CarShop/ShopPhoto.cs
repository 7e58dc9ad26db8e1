using Vantor.Car.Preview;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>A listing's photograph on its tinted plate. It holds one picture at a time, and drops one that comes too late.</summary>
public sealed class ShopPhoto : Component
{
    const int DetailStep = 128, LeastDetail = 256;

    // Three of this size fit into the pictures' shared memory with room to spare.
    const int MostDetail = 896;

    [Authored] CarPhotoFrame frame;
    [Authored] Graphic plate;
    [Authored] ShownFade spinner;

    CarPreviewHandle? handle;
    int requestVersion, side;
    bool acquiring;
    Routine arrival;

    public event Action Changed;

    public CarPreviewRequest Request { get; private set; }
    public Texture? Texture { get; private set; }
    public bool IsHeld => handle != null;

    /// <summary>The side of a picture that is sharp in this frame on this screen.</summary>
    public int Detail
    {
        get
        {
            float pixels = Node.Rect().Width * (Node.FindInParents<Canvas>()?.Scale ?? 1f);
            return Math.Clamp((int)MathF.Ceiling(pixels / DetailStep) * DetailStep, LeastDetail, MostDetail);
        }
    }

    /// <summary>Says which picture belongs here, without asking for it yet.</summary>
    public void Assign(CarPreviewRequest request)
    {
        Release();
        Request = request;
        CarPhotoPlate.ApplyGradient(plate, CarPhotoPlate.Tint(request));
        ShowTexture(null);
    }

    public void Show(CarPreviewRequest request)
    {
        Assign(request);
        Acquire();
    }

    /// <param name="detail">For a picture that is also shown larger elsewhere.</param>
    public void Acquire(int? detail = null)
    {
        if (!acquiring && Request.IsValid) Ask(detail ?? Detail);
    }

    /// <summary>Asks anew if the picture would be soft by now, since the window has grown.</summary>
    public void Sharpen(int? detail = null)
    {
        if (!acquiring || SideAt(detail ?? Detail) <= side) return;
        Release();
        Acquire(detail);
    }

    public void Release()
    {
        if (!acquiring) return;
        requestVersion++;
        handle?.Release();
        (handle, acquiring) = (null, false);
        ShowTexture(null);
    }

    /// <summary>Shows what another photo holds, or that it is still waiting.</summary>
    public void Mirror(ShopPhoto other) => Put(other.Texture, other.spinner.IsShown);

    protected override void OnDestroy()
    {
        requestVersion++;
        handle?.Release();
    }

    static int SideAt(int detail) => RuntimeCarPreviewService.PictureSize(detail, members: 0).X;

    void Ask(int detail)
    {
        (acquiring, side) = (true, SideAt(detail));
        ShowTexture(null);
        int version = requestVersion;
        handle = RuntimeCarPreviewService.Acquire(Request.WithDetail(detail), texture =>
        {
            if (version == requestVersion && texture != null) ShowTexture(texture);
        });
    }

    void ShowTexture(Texture? texture)
    {
        Put(texture, waits: acquiring && texture == null);
        Changed.Raise();
    }

    void Put(Texture? texture, bool waits)
    {
        StopRoutine(arrival);
        frame.Photo?.Alpha = 1f;
        if (texture != null && spinner.IsShown && IsRunning) arrival = StartRoutine(MenuMotion.Appear(frame.Photo));
        frame.SetPhoto(Texture = texture);
        spinner.SetShown(waits);
    }
}
