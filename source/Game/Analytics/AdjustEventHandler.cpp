/*
 * Reports purchases, certain level wins, the first social login, purchases to keep playing and
 * rewarded adverts to the attribution service. On start it picks the tokens for the platform,
 * starts the service and then subscribes to the game's events. Each handler picks a token, and all
 * of them end in TrackEventWithRevenue, which does the sending. In the editor and on the web
 * nothing is started or subscribed.
 */
#include "Game/Events/AdEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Native/Attribution.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Platform.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "OstrelSdk/OstrelService.h"

namespace Tarrowby {

using namespace Norvex;

// Starts the attribution service, and tells it of the player's milestones. Each has a token from the service; a
// milestone without one is not reported.
class AdjustEventHandler final : public Component {
public:
    static void Describe(TypeDescription<AdjustEventHandler> type);

private:
    // One full set of tokens. The component holds a set for each group of platforms and works with
    // a copy of the fitting one.
    struct AdjustEvents {
        static void Describe(TypeDescription<AdjustEvents> type);

        std::string SaleToken, SocialToken, DesperateBuyKeepPlayingToken, AdRevenueToken;
        // The tokens for winning each level for the first time; the tutorial's last level is 19.
        std::string Level10Token, TutorialCompleteToken, Level21Token, Level50Token, Level101Token, Level132Token,
            Level150Token, Level200Token, Level222Token, Level350Token, Level405Token, Level550Token, Level650Token,
            Level750Token, Level850Token, Level950Token;
    };

    void OnStart() override {
        // After this return adjustEvents stays empty and user stays null. Nothing reads them then,
        // as no handler has been subscribed.
        if constexpr (Platform::IsEditor || Platform::IsWeb)
            return;
        // Chosen once here, so that the handlers needn't ask for the platform.
        adjustEvents = Platform::IsFlexion ? adjustFlexionEvents : adjustAndroidIosEvents;
        user = Services::Container().Resolve<User>();
        // Comes before the subscriptions, so that none of these handlers can track an event before
        // the service has been started. A missing value from GetOSTREL is passed as an empty
        // string.
        AdjustInitializer::Initialize(*adjustData, *Services::Client(),
                                      Kelvane::OstrelSdk::OstrelManager::GetOSTREL().value_or(""));
        const auto events = Services::Event();
        events->AddEventHandler<PurchaseSuccessEvent>(this, &AdjustEventHandler::OnPurchase);
        events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &AdjustEventHandler::OnLevelWon);
        // An account that is already connected has its first login behind it, so the handler isn't
        // needed. This is checked only once, at the start.
        if (!user->HasConnectedFacebook())
            events->AddEventHandler<FirstTimeLoginEvent>(this, &AdjustEventHandler::OnFirstLogin);
        events->AddEventHandler<DesperateBuyKeepPlaying>(this, &AdjustEventHandler::OnKeepPlaying);
        events->AddEventHandler<AdRewardedEvent>(this, &AdjustEventHandler::OnAdRewarded);
    }

    void OnPurchase(PurchaseSuccessEvent &event) {
        TrackEventWithRevenue(adjustEvents.SaleToken, event.currency, event.price);
    }
    void OnFirstLogin() { TrackEvent(adjustEvents.SocialToken); }
    void OnKeepPlaying() { TrackEvent(adjustEvents.DesperateBuyKeepPlayingToken); }
    // Reports only that an advert was rewarded, without an amount, although the token is named
    // after revenue.
    void OnAdRewarded() { TrackEvent(adjustEvents.AdRevenueToken); }
    // Reports a win only if the level is in the table, isLevelingUp is set and the current world
    // is of the default type. Level 50 finds Level50Token; level 51 finds nothing and sends
    // nothing.
    void OnLevelWon(MatchGame::LevelPreWinEvent &event) {
        using Events = AdjustEvents;
        // Maps level numbers to members rather than to tokens, so the table can be constant while
        // the tokens come from the set chosen at the start. A further level needs a row here, a
        // member in AdjustEvents and an entry in its Describe.
        static constexpr std::pair<int32_t, std::string Events::*> tokens[] = {
            {10, &Events::Level10Token},   {19, &Events::TutorialCompleteToken}, {21, &Events::Level21Token},
            {50, &Events::Level50Token},   {101, &Events::Level101Token},        {132, &Events::Level132Token},
            {150, &Events::Level150Token}, {200, &Events::Level200Token},        {222, &Events::Level222Token},
            {350, &Events::Level350Token}, {405, &Events::Level405Token},        {550, &Events::Level550Token},
            {650, &Events::Level650Token}, {750, &Events::Level750Token},        {850, &Events::Level850Token},
            {950, &Events::Level950Token}};
        const auto found = std::ranges::find(tokens, event.levelNumber, [](const auto &entry) { return entry.first; });
        // The progression manager is asked last, and only for a listed level. Its world type keeps
        // an equal level number in another kind of world from counting.
        if (event.isLevelingUp && found != std::end(tokens) &&
            ServiceRef<ILevelProgressionManager>()->CurrentModel().Type() == WorldType::DEFAULT)
            TrackEvent(adjustEvents.*found->second);
    }

    // The empty currency and the price of 0 fail the test for revenue below, so the event goes out
    // with its token alone.
    static void TrackEvent(const std::string &token) { TrackEventWithRevenue(token, "", 0); }
    static void TrackEventWithRevenue(const std::string &token, const std::string &currency, double price) {
        if (token.empty())
            return;
        AttributionEvent event{.token = token};
        // Revenue needs both parts: 4.99 with "USD" is sent as revenue, while 4.99 with an empty
        // currency is sent as a plain event.
        if (price != 0 && !currency.empty()) {
            event.revenue = price;
            event.currency = currency;
        }
        Adjust::TrackEvent(event);
    }

    AdjustEvents adjustAndroidIosEvents;
    AdjustEvents adjustFlexionEvents;
    Ref<AdjustData> adjustData;
    AdjustEvents adjustEvents;
    // Not owned; it belongs to the service container.
    User *user = nullptr;
};

void AdjustEventHandler::AdjustEvents::Describe(TypeDescription<AdjustEvents> type) {
    using Self = AdjustEvents;
    // A new token has to be listed here as well. One that isn't filled in stays empty, and its
    // event is dropped without a message.
    type.Fields<&Self::SaleToken, &Self::SocialToken, &Self::DesperateBuyKeepPlayingToken, &Self::AdRevenueToken,
                &Self::Level10Token, &Self::TutorialCompleteToken, &Self::Level21Token, &Self::Level50Token,
                &Self::Level101Token, &Self::Level132Token, &Self::Level150Token, &Self::Level200Token,
                &Self::Level222Token, &Self::Level350Token, &Self::Level405Token, &Self::Level550Token,
                &Self::Level650Token, &Self::Level750Token, &Self::Level850Token, &Self::Level950Token>();
}

void AdjustEventHandler::Describe(TypeDescription<AdjustEventHandler> type) {
    using Self = AdjustEventHandler;
    // Leaves out adjustEvents and user, which OnStart sets.
    type.Base<Component>().Fields<&Self::adjustAndroidIosEvents, &Self::adjustFlexionEvents, &Self::adjustData>();
}
DESCRIBED_TYPE(AdjustEventHandler, "Tarrowby.AdjustEventHandler")

struct AdjustEventHandlerInstaller final : AssetTemplateInstaller<AdjustEventHandler> {
    static void Describe(TypeDescription<AdjustEventHandlerInstaller> type) {
        type.Base<AssetTemplateInstaller<AdjustEventHandler>>();
    }
};
DESCRIBED_TYPE(AdjustEventHandlerInstaller, "Tarrowby.AdjustEventHandlerInstaller")

}
