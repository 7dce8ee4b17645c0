#pragma once

#include "Game/Adverts/WendalVideoAdService.h"

namespace Tarrowby {

// Always has an advert, which shows nothing and is watched after a second.
class MockVideoAdService final : public WendalVideoAdService {
public:
    explicit MockVideoAdService(const Handlers &handlers) : WendalVideoAdService(handlers) { Begin(); }

    void LoadInterstitial() override {}

protected:
    std::string AnalyticsId() const override {
        return lastLoadedAdNetwork.empty() ? "MockSource" : lastLoadedAdNetwork;
    }
    std::string AnalyticsSuffix() const override { return " - MockSourceVideo"; }
    bool IsAdAvailable() override { return true; }
    void PlayVideo() override;

private:
    void EndVideo();
};

}
