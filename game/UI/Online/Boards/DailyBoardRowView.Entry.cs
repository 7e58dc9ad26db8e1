using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

public sealed partial class DailyBoardRowView
{
    /// <summary>A row's words and pictures, made ready once, so that scrolling only hands them over.</summary>
    public sealed class Entry
    {
        public long Rank { get; private set; }
        public bool IsMe { get; private set; }
        public string RankText { get; private set; }
        public string Name { get; private set; }
        public CarDefinition Car { get; private set; }
        public string CarName { get; private set; }
        public CarPreviewRequest Photo { get; private set; }
        public string Value { get; private set; }
        public string LevelText { get; private set; }
        public BadgeDefinition Badge { get; private set; }
        public Color? NameColor { get; private set; }

        public Entry Set(
            long rank, bool isMe, string name, string carId, string value, Color? nameColor, int badge, int level, string snapshotJson)
        {
            (Rank, IsMe, RankText, Value, NameColor) = (rank, isMe, $"{rank}", value, nameColor);
            Name = isMe ? You : DriverNameText.Of(name);
            Car = ContentRegistry.GetCarById(carId);
            CarName = Car?.DisplayName.ToUpperInvariant() ?? "";
            Photo = RowCarPhoto.RequestFor(snapshotJson, Car);
            LevelText = DailyBoardRowView.LevelText(level);
            Badge = BadgeCatalog.Find(badge);
            return this;
        }
    }
}
