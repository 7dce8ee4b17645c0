/*
 * Lets a clubs test log in as one player after another and use the service as that player. Become
 * must come first: clubs is null until it has run, and it replaces clubs for each player, so later
 * calls act for the latest one. Found, Refusal and Refused wait for the outcome of a future, so
 * that tests read as plain steps.
 */
#pragma once

#include "AuthSdk/AccountFixture.h"

#include "ClubsSdk/ClubsService.h"
#include "Foundation/Json.h"
#include "StandIns/Backend/Clubs/Clubs.h"

namespace Kelvane::ClubsSdk {

// Players take turns at the clubs service, each with a client that has just started.
class ClubsTest : public AccountTest {
protected:
    explicit ClubsTest(const std::filesystem::path &seedFolder = {}) : AccountTest(seedFolder) {}

    // Logs in as this player, and returns the player's id.
    std::string Become(const std::string &name, bool keepsUser = false) {
        Start();
        const auto settings = ClubsSettingsBuilder::Create().UserCache(keepsUser).Build();
        // The factory is handed over before Init, which gets the same settings. Each request for a
        // reporter puts a new keeper into reports, so the lines of an earlier player stay with the
        // earlier keeper.
        CommonSdk::InjectorScope::GetInjector<ClubsService::Found>(nullptr, [&] {
            const auto injector = std::make_shared<ClubsInjector>(settings);
            injector->AnalyticsReporter = [this] { return reports = std::make_shared<ReportKeeper>(); };
            return injector;
        });
        ClubsService::Init(settings);
        clubs = ClubsService::Service();
        return LogIn(name);
    }
    Club Found(const std::string &name, JoinPermissionType permission = JoinPermissionType::Public) {
        return Await(clubs->Create(ClubAttributesArgsBuilder::Create(name).JoinPermission(permission).Build()));
    }
    static GiftRequestAttributes Hearts(int32_t amount) {
        const auto data = GiftRequestAnalyticsDataBuilder::Create(GiftResourceClassType::Consumable,
                                                                  GiftResourceUsageType::Immediate);
        return GiftRequestAttributesBuilder::Create("Hearts", amount, data.Build()).Build();
    }

    // If the future succeeds, a made-up exception comes back, and the caller's check has to notice
    // it. An exception of another type goes on to the test.
    ClubException Refusal(const FuturePtr<> &future) {
        try {
            Await(future);
        } catch (const ClubException &refusal) {
            return refusal;
        }
        return ClubException("It was not refused");
    }
    SubtypeEnum Refused(const FuturePtr<> &future) { return Refusal(future).Subtype(); }

    struct ReportKeeper : AbstractAnalyticsReporter {
        void Track(std::string_view eventName, const Dictionary &fields) override {
            // One event gives one line: the name, a space and the fields as JSON.
            lines.push_back(std::string(eventName) + " " + Json::Stringify(fields));
        }
        std::vector<std::string> lines;
    };

    std::shared_ptr<IClubsService> clubs;
    std::shared_ptr<ReportKeeper> reports;
};

}
