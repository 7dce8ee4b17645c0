#pragma once

#include "Game/Adverts/AbstractVideoAdService.h"

#include <set>

namespace Tarrowby {

class BasePlacementHandler;
class User;

// The game's version of the advert service: it chooses configurations by the player's progress, plays adverts in a row
// where a placement has a sequence, and counts what was watched.
class WendalVideoAdService : public AbstractVideoAdService {
public:
    void Play(Delegate<void(bool success)> newCallback) override;

    // The step of the advert that plays or has just ended; -1 outside a sequence.
    int32_t GetSequenceStepIndex() const { return sequenceStepIndex; }
    int32_t GetSequenceStepCount();
    bool IsInSequence() const { return IsInAdSequence(sequenceStepIndex); }
    static bool IsInAdSequence(int32_t stepIndex) { return stepIndex >= 0; }

    // Whether the last advert failed, but counted as watched.
    bool WasWatchFailureIgnored = false;
    // The steps of the running sequence whose rewards the player has earned.
    std::set<int32_t> RewardedSequenceSteps;

    static void Describe(TypeDescription<WendalVideoAdService> type);

protected:
    using AbstractVideoAdService::AbstractVideoAdService;

    void Initialize() override;
    void Finalize(bool success) override;
    // Does nothing within a sequence, which keeps its placement.
    void ClearPlacement() override;
    // A sequence counts as one view.
    bool ShouldRecordVideoPlayed() override { return sequenceStepIndex < 1; }
    void RecordVideoPlayed() override;
    void OnRewarded() override;
    void GrantAndProcessReward() override;
    void DispatchAdRequestEvent() override;
    void DispatchAdResponseEvent(bool available) override;
    bool DoesConfigMatchPlayer(const AdConfig &adConfig) const override;
    std::vector<std::string> GetTargetingFailureReasons(const AdConfig &adConfig) const override;

    Tarrowby::User &User() const { return *user; }

    // Whether the player has closed the current advert before it had earned its reward.
    bool wasClosedEarly = false;

private:
    using OnAdUnavailable = Action;
    using OnAdWatchComplete = Delegate<void(bool success)>;

    struct Bound;
    std::vector<Bound> BoundsOf(const VideoAdsConfigV2::Target &target) const;
    int32_t CurrentLevelAttempts() const;

    void OnFirstSequenceAdWatchComplete(bool success);
    void OnPlayNextAd(const OnAdUnavailable &onAdUnavailable, const OnAdWatchComplete &onAdWatchComplete);
    void OnExitAdSequence(bool success);
    void OnExitAdSequenceSuccess() { OnExitAdSequence(true); }
    // Makes an event with the current advert's place in a sequence of adverts.
    template <typename Event>
    Event SequenceEvent();

    Ref<Tarrowby::User> user;
    int32_t sequenceStepIndex = -1;
    // The caller's callback, while a sequence runs.
    Delegate<void(bool success)> onExitAdSequence;
};

struct AdsInterstitialsHelper {
    // For tools: whether this player meets interstitials.
    static bool CanShowInterstitialsBadge();
};

}
