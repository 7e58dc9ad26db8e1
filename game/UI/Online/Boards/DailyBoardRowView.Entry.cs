/*
 * Turns a board row into finished text, a car, a photo request and a badge before a view needs
 * them. Of picks the car id and has the name and result formatted, then Set fills the properties.
 * RecordsBoardList keeps one entry beside each loaded row, and BindEntry copies it into whichever
 * view scrolls into place, so binding formats nothing again.
 */
using Vantor.Car.Preview;
using Vantor.Online;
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
        public CarDefinition? Car { get; private set; }
        public string CarName { get; private set; }
        public CarPreviewRequest Photo { get; private set; }
        public string Value { get; private set; }
        public string? LevelText { get; private set; }
        public BadgeDefinition? Badge { get; private set; }
        public Color? NameColor { get; private set; }

        /// <summary>A place on a records board.</summary>
        /// <param name="boardCarId">For rows that name no car, on a board of one car.</param>
        public static Entry Of(LeaderboardRow row, bool drift, string? boardCarId, Color? nameColor = null) => new Entry().Set(
            row.rank, row.is_me, RecordsRaceContext.FormatBoardName(row), string.IsNullOrEmpty(row.car_id) ? boardCarId : row.car_id,
            RecordsRaceContext.FormatResult(row, drift), nameColor, row.badge, row.level, row.car_snapshot);

        /// <summary>
        /// Overwrites the whole entry and returns the same object, so an entry can be filled again;
        /// a view that already shows it keeps the old values until it is bound anew.
        /// </summary>
        public Entry Set(
            long rank, bool isMe, string name, string? carId, string value, Color? nameColor, int badge, int level, string? snapshotJson)
        {
            Rank = rank;
            IsMe = isMe;
            RankText = $"{rank}";
            Value = value;
            NameColor = nameColor;
            Name = isMe ? You : DriverNameText.Of(name);
            Car = ContentRegistry.GetCarById(carId);
            CarName = Car?.DisplayName.ToUpperInvariant() ?? "";
            // Needs Car from two lines above, which is null for an unknown id.
            Photo = RowCarPhoto.RequestFor(snapshotJson, Car, isMe);
            LevelText = DailyBoardRowView.LevelText(level);
            Badge = BadgeCatalog.Find(badge);
            return this;
        }
    }
}
