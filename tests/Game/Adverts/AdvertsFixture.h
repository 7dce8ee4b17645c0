/*
 * Gives the tests of adverts a player, a loaded advert and a record of what the game reports.
 * PlayAt collects the callbacks' results in "answers", while "told" and "rewards" are filled by
 * events. Configure changes only the configuration: a placement that is already set up takes it
 * over at a SetPlacement with true, as in PlayAt.
 */
#pragma once

#include "Game/Adverts/MaxAdService.h"
#include "Game/Adverts/PlacementHandlers.h"
#include "Game/Events/AdEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Stats.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"
#include "StandIns/Phone/HouseAdverts.h"

namespace Tarrowby {

// The game with its adverts, for a player who has come far enough to meet them.
class AdvertsTest : public GameTest {
protected:
    AdvertsTest() {
        const auto config = Norvex::Services::Config();
        config->Get<VideoAdsConfigV2>()->FromObject(config->CurrentConfig()["videoAdsV2"]);
        Player().SetUnlockedLevel(20);
        adverts->LoadInterstitial();
        // Gives the advert time to load. The handlers are added afterwards, so "told" doesn't
        // begin with the events of this second.
        StepFor(1);
        Norvex::Services::Event()->AddEventHandler<GameAdsEvent>(
            [this](GameAdsEvent &event) { told.push_back(event.AdEvent); });
        Norvex::Services::Event()->AddEventHandler<AdRewardedEvent>([this] { ++rewards; });
    }

    // Sixty steps make a second, and a fraction of a step is dropped.
    void StepFor(double seconds) { Step(int(seconds * 60)); }
    void Configure(std::string_view json) {
        Norvex::Services::Config()->Get<VideoAdsConfigV2>()->FromObject(Json::Parse(json));
    }
    // Plays an advert, and adds to "answers" whether that succeeded.
    void PlayAt(std::string_view placement) {
        adverts->SetPlacement(placement, true);
        adverts->Play([this](bool success) { answers.push_back(success); });
    }
    Stats &Record() { return *Player().GetComponent<Stats>(); }
    void SetTime(int64_t unixSeconds) { clock.SetUtcNow(Norvex::DateTimeUtil::GetDateTimeOf(unixSeconds)); }

    Norvex::ServiceRef<IVideoAdService> adverts;
    StandIns::HouseAdverts &phone = StandIns::HouseAdverts::Current();
    std::vector<bool> answers;
    std::vector<std::string> told;
    int rewards = 0;
};

}
