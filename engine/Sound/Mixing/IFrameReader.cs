namespace Vantor.Engine;

/// <summary>Where a playing clip gets its samples from. Opened on the game's thread, used on the mixer's.</summary>
internal interface IFrameReader
{
    /// <summary>False while another thread still fetches the first samples from the disk.</summary>
    bool IsReady => true;

    /// <summary>Fills pairs of left and right, from a frame on; all of them lie within the clip.</summary>
    void Read(int firstFrame, Span<float> pairs);

    void Close();
}
