/*
 * Remembers the parameters of the latest usable link and turns them into one request event for the
 * store, a level, an episode or the social panel. Links come from the deep link service, as an
 * event or, at the start, by asking for one that is already there. Keep stores the parameters, and
 * Follow takes them out and dispatches the request. That happens at once if the game is waiting
 * for input, and otherwise when it next enters that state.
 */
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/User.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Services/Bootable.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Follows the links of campaigns into the game, as soon as the player is at rest on the map:
//
//     https://tarrowby.example/open?to=store&type=lives_store&section=boosters
//     https://tarrowby.example/open?to=level
//     https://tarrowby.example/open?to=episode&id=2
//     https://tarrowby.example/open?to=social&panel=Messages
class CRMEventHandler final : public AbstractBootableObject {
public:
    // A link found here is only kept. It is followed at the next WaitForInput event that enters
    // the state.
    void Initialize() override {
        const auto events = Services::Event();
        events->AddEventHandler<DeepLinkProcessedEvent>(this, &CRMEventHandler::OnLink);
        events->AddEventHandler<WaitForInput>(this, &CRMEventHandler::OnWaitForInput);
        // The link may have come before this handler was listening.
        if (const std::optional<std::string> link = ServiceRef<DeepLinkService>()->GetDeepLink())
            Keep(*link);
    }

    static void Describe(TypeDescription<CRMEventHandler> type) { type.Base<AbstractBootableObject>(); }

private:
    using Parameters = std::map<std::string, std::string>;

    void OnLink(DeepLinkProcessedEvent &event) {
        Keep(event.Link);
        // The game controller may be absent when a link arrives. The link then waits like one that
        // comes during a level.
        const ServiceRef<IGameController> game;
        if (game && game->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
            Follow(true);
        else if (!waiting.empty())
            GameControllerUtils::EndGreeting();
    }
    void OnWaitForInput(WaitForInput &event) {
        // The event also reports that the state is left, which must not use up the link.
        if (event.EnterState)
            Follow(false);
    }

    void Keep(const std::string &link) {
        Parameters parameters = DeepLinkService::ParseQueryString(link);
        // A link without a query or without "to" changes nothing, so an earlier one stays in
        // place. A newer usable link replaces it.
        if (link.find('?') != link.npos && parameters.contains("to"))
            waiting = std::move(parameters);
    }

    void Follow(bool isAtRest) {
        // Emptied before anything is dispatched, so the link is followed once even if a handler of
        // the request leads back here.
        const Parameters link = std::exchange(waiting, {});
        if (link.empty())
            return;
        // Also done for a link whose "to" matches none of the targets below, which then opens
        // nothing.
        ServiceRef<DeepLinkService>()->MarkDeepLinkUsed();
        const auto text = [&](const char *key) {
            const auto found = link.find(key);
            return found == link.end() ? std::string() : found->second;
        };
        const std::string target = text("to");
        // An id that can't be converted counts as 0. For a level this means the highest unlocked
        // one, while an episode is not opened at all.
        const int32_t id = TryConvert<int32_t>(Value(text("id"))).value_or(0);
        if (target == "store")
            OpenStore(text("type"), text("section"));
        else if (target == "level")
            OpenLevel(id, isAtRest);
        else if (target == "episode" && id > 0)
            OpenEpisode(id);
        else if (target == "social")
            OpenSocialPanel(text("panel"));
    }

    static void OpenStore(const std::string &type, const std::string &section) {
        RequestStoreOpen event;
        event.Type = type.empty() ? "main_store" : type;
        event.EntryPoint = "CRM";
        event.TargetSectionId = section;
        Services::Event()->Dispatch(event);
    }
    // Opens the pre-level popup, always for the highest unlocked level: LevelChooser ignores `level`.
    // RequestPreLevelPopup works only until the map is at rest; after that, PlayLevel is needed.
    static void OpenLevel(int32_t level, bool isAtRest) {
        const int32_t unlocked = ServiceRef<User>()->UnlockedLevel();
        RequestPreLevelPopup request;
        PlayLevel play;
        // With 40 levels unlocked, an id of 12 gives 12, while 55 or a missing id gives 40. Both
        // events get the same number, but only one is sent.
        request.Level = play.Level = level > 0 ? std::min(level, unlocked) : unlocked;
        if (isAtRest)
            Services::Event()->Dispatch(play);
        else
            Services::Event()->Dispatch(request);
    }
    static void OpenEpisode(int32_t episode) {
        RequestJumpToEpisode event;
        // Only the upper end is limited here, since Follow has already turned away ids below 1.
        // With a highest episode of 6, an id of 9 gives 6.
        event.episodeId = std::min(episode, ServiceRef<User>()->MaxEpisode());
        Services::Event()->Dispatch(event);
    }
    static void OpenSocialPanel(const std::string &panel) {
        RequestSocialPanelOpenEvent event;
        // A missing or unknown panel name opens the progress panel.
        event.PanelType = ParseEnum<SocialPanelType>(panel).value_or(SocialPanelType::Progress);
        Services::Event()->Dispatch(event);
    }

    // The parameters of the last link, until it is followed.
    Parameters waiting;
};
DESCRIBED_TYPE(CRMEventHandler, "Tarrowby.CRMEventHandler")

}
