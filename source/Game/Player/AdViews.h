#pragma once

#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// How many adverts of each kind the player has seen, and when he saw the last one.
class AdViewRecords : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    class AdView : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        // In Unix seconds.
        STORED_KEY(Timestamp, "timestamp", int64_t, 0, WriteBack);
        STORED_KEY(Views, "views", int32_t, 0, WriteBack);
    };

    // Creates the record if it is missing.
    AdView operator[](const std::string &key) const { return AdView(dict, key); }
    // Adds the views to the stored number, and replaces the stored time.
    void RecordAdView(const std::string &key, int64_t timestamp, int32_t views) const {
        const AdView record = (*this)[key];
        record.SetTimestamp(timestamp);
        record.SetViews(record.Views() + views);
    }
    bool ContainsKey(std::string_view key) const { return dict.Has(key); }
    bool ContainsKey(int64_t key) const { return dict.Has(ToText(key)); }
    void Clear() const { ClearDictionary(); }

    // Each entry's value is the dictionary of a record.
    auto begin() const { return dict.begin(); }
    auto end() const { return dict.end(); }

protected:
    using AbstractUntypedDictionaryWrapper::AbstractUntypedDictionaryWrapper;
};

// The adverts that the player has seen, counted by placement.
class AdViews final : public AdViewRecords {
public:
    explicit AdViews(const Dictionary &stats) : AdViewRecords(stats, "adViews") {}
};

// The adverts that the player has seen, counted by the type of the video.
class GlobalAdViews final : public AdViewRecords {
public:
    using GlobalAdView = AdView;
    explicit GlobalAdViews(const Dictionary &stats) : AdViewRecords(stats, "globalAdViews") {}
};

}
