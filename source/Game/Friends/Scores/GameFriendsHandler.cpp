#include "Game/Accounts/IGameFriends.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/WorldEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/BackendFriendsHandler.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// Keeps IGameFriends filled with the backend's news of the friends.
class GameFriendsHandler final : public BackendFriendsHandler {
public:
    void Initialize() override {
        BackendFriendsHandler::Initialize();
        EventService &bus = *Services::Event();
        bus.AddEventHandler<BackendFriendsPopulatedEvent>(this, &GameFriendsHandler::OnBackendFriendsPopulated);
        bus.AddEventHandler<RequestPopulateFriends>(this, &GameFriendsHandler::OnRequestPopulateFriends);
        bus.AddEventHandler<LogoutEvent>(this, &GameFriendsHandler::OnLogout);
        bus.AddEventHandler<MapReady>(this, &GameFriendsHandler::Refresh);
        // The network names the friends before its login is linked, and until then the backend tells nothing of them.
        bus.AddEventHandler<AuthLinkResultEvent>(this, &GameFriendsHandler::Refresh);
        bus.AddEventHandler<PlayerIdChanged>(this, &GameFriendsHandler::OnPlayerIdChanged);
    }

    static void Describe(TypeDescription<GameFriendsHandler> type) { type.Base<BackendFriendsHandler>(); }

private:
    // The result stands under "r", unless the request has failed.
    void PopulateFriends(const Dictionary &answer) override {
        BackendFriendsHandler::PopulateFriends(DictionaryAt(answer, "r"));
    }
    bool ProcessFriendsData(const Dictionary &data) override { return data && !data.Has("error"); }

    void OnBackendFriendsPopulated(const BackendFriendsPopulatedEvent &event) {
        ServiceRef<IGameFriends>()->Populate(event.Data);
        Services::Event()->Dispatch<GameFriendsHandlerProcessed>();
    }

    // Its quests are asked for from then on.
    void OnRequestPopulateFriends(const RequestPopulateFriends &event) {
        const List quests;
        for (const std::string &id : event.QuestsIds)
            quests.Add(id);
        otherParameters.Set("quests", quests);
        AskAbout(event.FriendIds.empty() ? FriendIds() : event.FriendIds);
    }

    // The profile, which is older, has forgotten the friends by now.
    void OnLogout() { AskAbout({}); }

    // The phone may still be logged in to the former player's network. What he knew of his friends goes with him.
    void OnPlayerIdChanged() {
        const Dictionary unknown;
        for (const std::string &id : FriendIds())
            unknown.Set(id, Value());
        ServiceRef<IGameFriends>()->Populate(unknown);
        Refresh();
    }

    void Refresh() {
        if (ServiceRef<IFacebookProfileService>()->IsFriendsInited())
            AskAbout(FriendIds());
    }
};
DESCRIBED_TYPE(GameFriendsHandler, "Tarrowby.GameFriendsHandler")

}
