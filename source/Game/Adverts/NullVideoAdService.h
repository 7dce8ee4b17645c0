/*
 * Refuses each request to play an advert, and keeps two debug switches that have no effect on
 * this.
 */
#pragma once

#include "Game/Adverts/IVideoAdService.h"

namespace Tarrowby {

// Never has an advert.
class NullVideoAdService : public IVideoAdService {
public:
    void SetPlacement(std::string_view, bool) override {}
    bool IsUserEligible() override { return false; }
    bool CanPlay() override { return false; }
    // The callback runs before Play returns, so the caller must be ready for the answer by then.
    void Play(Delegate<void(bool)> callback) override { callback(false); }
    void PlayTestAd(std::string_view) override {}
    void LoadInterstitial() override {}
    void DispatchAdButtonShowed() override {}
    // Null for any name, so the result must be tested before use.
    IPlacementHandler *GetHandler(std::string_view) override { return nullptr; }

    std::string LastLoadedAdNetwork() const override { return {}; }
    std::string LastLoadedAdCreative() const override { return {}; }
    bool DebugSkipAdEnabled() const override { return debugSkipAdEnabled; }
    void SetDebugSkipAdEnabled(bool value) override { debugSkipAdEnabled = value; }
    bool DebugSkipAdSucceed() const override { return debugSkipAdSucceed; }
    void SetDebugSkipAdSucceed(bool value) override { debugSkipAdSucceed = value; }

private:
    // Both switches are kept only for their getters; Play reports false whatever they hold.
    bool debugSkipAdEnabled = false;
    bool debugSkipAdSucceed = true;
};

}
