namespace Vantor.Audio;

/// <summary>
/// Chooses the next song like a shuffled bag that also remembers the last two songs and, from one start of the game to the next,
/// the order in which a list was heard. Where that leaves nothing, the rules give way one by one.
/// </summary>
public sealed class RadioSongPicker(RadioSettings settings)
{
    public const string MenuHistoryPreference = "Vantor.Radio.MenuHistory", RaceHistoryPreference = "Vantor.Radio.RaceHistory";

    const int RecentHistoryLength = 2;
    const float LeastWeight = 0.0001f;

    readonly Rotation menu = new(settings.menuSongs, MenuHistoryPreference), race = new(settings.raceSongs, RaceHistoryPreference);
    readonly List<RadioSongDefinition> recentSongs = [];
    bool historyDirty;

    public RadioSongDefinition PickNextMenuSong(RadioSongDefinition? current) =>
        PickFromBag(menu, current, _ => 1f) ?? settings.defaultMenuSong;

    public RadioSongDefinition? PickRaceSong(RadioSongDefinition? current) => PickFromBag(race, current, song => song.RaceSelectionWeight);

    /// <summary>A song that is in neither list leaves no trace.</summary>
    public void RecordPlayed(RadioSongDefinition song)
    {
        foreach (Rotation list in new[] { menu, race }.Where(list => song != null && list.Songs.Contains(song)))
        {
            list.Played.Add(song);
            historyDirty |= list.StampPlayed(song);
            if (recentSongs.FirstOrDefault() != song) recentSongs.Insert(0, song);
        }
        if (recentSongs.Count > RecentHistoryLength) recentSongs.RemoveAt(RecentHistoryLength);
    }

    /// <summary>Puts both histories into the preferences, and answers true, if either has changed.</summary>
    public bool SaveHistory()
    {
        if (!historyDirty) return false;
        menu.Save();
        race.Save();
        historyDirty = false;
        return true;
    }

    RadioSongDefinition? PickFromBag(Rotation list, RadioSongDefinition? current, Func<RadioSongDefinition, float> weightOf)
    {
        List<RadioSongDefinition> playable = list.Songs.FindAll(song => song?.IsPlayable == true);
        List<RadioSongDefinition> others = playable.FindAll(song => song != current);
        int spacingWindow = playable.Count / 2;
        List<RadioSongDefinition> rested =
            others.FindAll(song => weightOf(song) > 0f && !recentSongs.Contains(song) && list.PlaysSince(song) >= spacingWindow);
        if (PickAtLevel(rested.FindAll(song => !list.Played.Contains(song)), weightOf) is { } fresh) return fresh;
        list.Played.Clear();
        return PickAtLevel(rested, weightOf) ?? PickAtLevel(others, weightOf) ?? PickAtLevel(playable, weightOf);
    }

    static RadioSongDefinition? PickAtLevel(List<RadioSongDefinition> songs, Func<RadioSongDefinition, float> weightOf)
    {
        float Weight(RadioSongDefinition song) => Math.Max(weightOf(song), LeastWeight);
        float left = songs.Sum(Weight) * Chance.Source.NextSingle();
        return songs.Find(song => (left -= Weight(song)) <= 0f) ?? songs.LastOrDefault();
    }

    /// <summary>One list of songs with its bag and its history, which is stored as the songs' ids, oldest first.</summary>
    sealed class Rotation
    {
        readonly Dictionary<RadioSongDefinition, int> lastPlayed = [];
        readonly string key;
        int playCount;

        public Rotation(List<RadioSongDefinition> songs, string key)
        {
            (Songs, this.key) = (songs ?? [], key);
            LoadHistory();
        }

        public List<RadioSongDefinition> Songs { get; }
        public HashSet<RadioSongDefinition> Played { get; } = [];

        public int PlaysSince(RadioSongDefinition song) => lastPlayed.TryGetValue(song, out int stamp) ? playCount - stamp : int.MaxValue;

        public bool StampPlayed(RadioSongDefinition song)
        {
            if (PlaysSince(song) == 0) return false;
            lastPlayed[song] = ++playCount;
            return true;
        }

        public void Save() =>
            Preferences.SetString(key, string.Join(',', lastPlayed.OrderBy(play => play.Value).Select(play => play.Key.Id)));

        void LoadHistory()
        {
            foreach (string id in Preferences.GetString(key).Split(','))
                if (Songs.Find(song => song?.Id == id) is { } song) lastPlayed[song] = ++playCount;
        }
    }
}
