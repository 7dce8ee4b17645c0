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
        // The backend tells nothing of the friends until the login of the social network is linked to the player's
        // account, so they are asked for again then.
        bus.AddEventHandler<AuthLinkResultEvent>(this, &GameFriendsHandler::Refresh);
        bus.AddEventHandler<PlayerIdChanged>(this, &GameFriendsHandler::OnPlayerIdChanged);
    }

    static void Describe(TypeDescription<GameFriendsHandler> type) { type.Base<BackendFriendsHandler>(); }

private:
    // The answer has its result in the field "r", which is missing if the request has failed.
    void PopulateFriends(const Dictionary &answer) override {
        BackendFriendsHandler::PopulateFriends(DictionaryAt(answer, "r"));
    }
    bool ProcessFriendsData(const Dictionary &data) override { return data && !data.Has("error"); }

    void OnBackendFriendsPopulated(const BackendFriendsPopulatedEvent &event) {
        ServiceRef<IGameFriends>()->Populate(event.Data);
        Services::Event()->Dispatch<GameFriendsHandlerProcessed>();
    }

    // From now on, all requests also ask for the quests that the event names.
    void OnRequestPopulateFriends(const RequestPopulateFriends &event) {
        const List quests;
        for (const std::string &id : event.QuestsIds)
            quests.Add(id);
        otherParameters.Set("quests", quests);
        AskAbout(event.FriendIds.empty() ? FriendIds() : event.FriendIds);
    }

    // Empties IGameFriends by asking about nobody: the profile service has already forgotten the friends.
    void OnLogout() { AskAbout({}); }

    // Drops the friends' data that was fetched for the former player, and fetches it anew.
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
