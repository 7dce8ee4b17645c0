#pragma once

#include "Game/EventKit/Pvp/BasePVPModel.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPOfferData.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BaseUser;
class FeatureServiceHelper;
class ILevelDataPayload;
class ILevelProgressionManager;
class Stats;

// The base of the game's competitions. The backend puts the player into a group, and ranks it by a score that it works
// out of the player's state. This adds the ranking with who has moved since the player last saw it, an offer that
// depends on his place, and the rule that says which won levels show him how he stands.
//
// Settings, besides those of BasePVPModel: "offers" (see PVPOfferData), "displayRankOnFeaturedBanner",
// "milestoneMode" ("always", "progress" or "rankup") and "milestoneFrequency" (3 for every third such level).
class BasicPVPModel : public BasePVPModel, public virtual IBasicPVPModel {
public:
    ~BasicPVPModel() override;

    static constexpr std::string_view OFFERS = "offers";
    static constexpr std::string_view DISPLAY_RANK_ON_FEATURED_BANNER = "displayRankOnFeaturedBanner";
    static constexpr std::string_view MILESTONE_FREQUENCY = "milestoneFrequency";
    static constexpr std::string_view MILESTONE_MODE = "milestoneMode";
    static constexpr std::string_view MILESTONE_MODE_ALWAYS = "always";
    static constexpr std::string_view MILESTONE_MODE_PROGRESS = "progress";
    static constexpr std::string_view MILESTONE_MODE_RANKUP = "rankup";

    // For developers: players who are not there, and an offer whatever the conditions.
    struct TestSettings {
        bool ENABLE_TEST_PLAYERS = false;
        // One less than there may be in all.
        int32_t MAX_TEST_PLAYERS = 99;
        int32_t NUMBER_TEST_PLAYERS = 10;
        int32_t BASE_SCORE_TEST_PLAYERS = 0;
        int32_t SCORE_SPREAD_TEST_PLAYERS = 10;
        bool DebugTestOffers = false;
        int32_t DebugTestOfferIndex = 0;
    };
    static TestSettings &Testing();
    struct DebugWidgetInputNumberType {
        static constexpr std::string_view BASE_SCORE = "baseScore";
        static constexpr std::string_view SCORE_SPREAD = "scoreSpread";
        static constexpr std::string_view NUM_TEST_PLAYERS = "numTestPlayers";
    };

    void Initialize(const std::string &id, Norvex::IPVPController &pvpController,
                    Norvex::PVPModelManager &pvpModelManager) override;

    // Also where it has no feature to wait for.
    bool FeatureServiceReady() const;
    // A standardized one only until it is terminated.
    bool IsActive() const override;
    // Only a win on the newest level of the main map counts.
    bool CanMakeProgressOnLevelWin() const override;
    int32_t RoundsSinceStart() const override;

    // Of this competition, in the player's state. The model's own kind; none before it is initialised.
    BasePVPState *State() const { return state; }
    void ClearState() const;
    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;

    // --- The ranking ---

    // The servers have worked out the player's place and prize.
    bool HasFinalStanding() const;
    using IBasicPVPModel::AwaitsResult;
    bool AwaitsResult() const override;
    // As it was generated last, but after the end as it has ended.
    const std::vector<ItemData> &GetLeaderboardList() override;
    // Anew, as the group stands now. Until the last progress is refreshed it shows how the player has moved.
    void GenerateLeaderboardList();
    // The player's own row as it was generated last, or none.
    const ItemData *ShownLocalItem() const;
    uint32_t CalculateUserHash(std::string_view userId) const;
    static int32_t GetNumTestPlayers(int32_t groupUsers);
    bool DisplayRankOnFeaturedBanner() const override {
        return ConfigData<bool>(DISPLAY_RANK_ON_FEATURED_BANNER, true);
    }

    // --- Milestones ---

    // The player has not scored yet.
    bool DisplayActivationPopUp() const { return LocalPlayerProgress() == 0; }
    int32_t MilestoneFrequency() const { return ConfigData<int32_t>(MILESTONE_FREQUENCY, 1); }
    std::string MilestoneMode() const;
    virtual bool MilestoneHasProgressed() const { return HasProgressed(); }
    // Ask it once for each level: it counts them.
    bool MilestoneReached() const override;

    // --- The offer ---

    // Or none.
    virtual const PVPOfferData *CurrentOffer() const;
    int32_t CurrentOfferIndex() const { return currentOfferIndex; }
    void UpdateCurrentOffer();
    void IncrementNumPurchasedOffer() const;

    static void Describe(TypeDescription<BasicPVPModel> type);

protected:
    // Else he had no part in it, or too few points.
    virtual bool IsToldResult() const { return LocalPlayerProgress() >= RewardEligibleAmount(); }
    void InitializeServices() override;
    virtual void InitializeData();
    BaseUser &Player() const { return *user; }
    ILevelDataPayload &Level() const { return *levelDataPayload; }
    ILevelProgressionManager &Progression() const { return *levelProgressionManager; }

private:
    bool IsBaseActive() const;
    // Once, as soon as it is active for this player.
    void SetActivateTime();
    // Those of its components, such as its banner, as soon as its feature is there.
    void LoadTemplates();
    ItemData MakeRow(const std::shared_ptr<const Norvex::IPVPUserDisplay> &display, int32_t progress);
    bool IsOffered(const PVPOfferData &offer, int32_t index, int32_t rank) const;
    bool HasRankedUp() const;

    const FeatureServiceHelper *featureServiceHelper = nullptr;
    BaseUser *user = nullptr;
    Stats *stats = nullptr;
    ILevelProgressionManager *levelProgressionManager = nullptr;
    ILevelDataPayload *levelDataPayload = nullptr;
    BasePVPState *state = nullptr;

    std::vector<ItemData> leaderboardList;
    bool isStandingFinal = false;
    std::vector<PVPOfferData> offerData;
    int32_t currentOfferIndex = -1;
    // Since the app was started.
    mutable int32_t sessionMilestoneCount = 0;
    Norvex::BusHandlers featureHandlers;
};

}
