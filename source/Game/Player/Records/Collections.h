#pragma once

#include "Game/Player/StateComponent.h"
#include "Game/Profile/IPlayerProfile.h"

#include <map>

// What the player has gathered over time: tiers, airships, pictures for the profile, words.
namespace Tarrowby {

class RewardTracksData final : public StateComponent {
public:
    // How far the player has come on one reward track. Tiers count from 0; -1 is none.
    class TrackData : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        STORED_KEY(HighestTierCollected, "highestTierCollected", int32_t, -1, WriteBack);
        STORED_KEY(HighestTierEarned, "highestTierEarned", int32_t, -1, WriteBack);
    };

    RewardTracksData() : StateComponent("rewardTracksData") {}

    // Call this for each use instead of keeping the result, which refers to the old tree after a change of the state.
    TrackData GetTrackData(const std::string &id) const { return TrackData(dict, id); }
};

// How many airships of each kind the player owns.
class UnlockedAirships final : public StateComponent {
public:
    static constexpr std::string_view DEFAULT_AIRSHIP = "airship_default";

    UnlockedAirships() : StateComponent("airships") {}
    explicit UnlockedAirships(const std::map<std::string, int32_t> &counts) : UnlockedAirships() {
        for (const auto &[id, count] : counts)
            SetCount(id, count);
    }

    int32_t operator[](std::string_view id) const { return ReadStored<int32_t>(dict, id, 0, IfMissing::LeaveMissing); }
    std::optional<int32_t> TryGetValue(std::string_view id) const {
        return dict.Has(id) ? std::optional((*this)[id]) : std::nullopt;
    }
    void SetCount(std::string_view id, int32_t count) const { Set(id, count); }
    void RemoveKey(std::string_view id) const { dict.Remove(id); }
    std::vector<std::string> IDs() const { return StoredKeysOf(dict); }
    std::map<std::string, int32_t> ToDictionary() const {
        std::map<std::string, int32_t> counts;
        for (const std::string &id : IDs())
            counts[id] = (*this)[id];
        return counts;
    }
};

// The picture and the frame of the player's profile.
class UserIcon final : public StateComponent, public IUserIcon {
public:
    UserIcon() : StateComponent("userIcon") {}

    STORED_KEY(SelectedAvatar, "selectedAvatar", std::string, "", WriteBack);
    STORED_KEY(SelectedFrame, "selectedFrame", std::string, "", WriteBack);
    // The keys are the ids of what was bought. Each has an empty dictionary as its value.
    STORED_DICTIONARY(PurchasedAvatars, "purchasedAvatars");
    STORED_DICTIONARY(PurchasedFrames, "purchasedFrames");
    STORED_GETTER(HasSeenFTUE, "hasSeenFTUE", bool, false, WriteBack, override);
    void SetHasSeenFTUE(bool value) const { Set("hasSeenFTUE", value); }
    STORED_GETTER(HasEditedProfile, "hasEditedProfile", bool, false, WriteBack, override);
    void SetHasEditedProfile(bool value) const { Set("hasEditedProfile", value); }
    // In Unix milliseconds.
    STORED_GETTER(WelcomeLastSeenTimestamp, "welcomeLastSeenTs", int64_t, 0, WriteBack, override);
    void SetWelcomeLastSeenTimestamp(int64_t value) const { Set("welcomeLastSeenTs", value); }
};

// The words that a word game has given out: for each length, the oldest first.
class WordProviderData final : public StateComponent {
public:
    WordProviderData() : StateComponent("wordProvider") {}

    Dictionary GetUsedWordDict() const { return GetSubDictionary("usedWords", true); }
    List GetUsedWordList(int32_t wordLength) const { return GetUsedWordList(ToText(wordLength)); }
    List GetUsedWordList(std::string_view wordLength) const {
        return Norvex::UntypedDictionaryHelper::GetList(GetUsedWordDict(), wordLength, true);
    }
};

}
