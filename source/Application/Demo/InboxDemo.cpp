#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Player/Records/Inbox.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the inbox's list as soon as its messages have arrived.
class InboxDemo final : public Component {
public:
    static void Describe(TypeDescription<InboxDemo> type) { type.Base<Component>().Fields<&InboxDemo::list>(); }

private:
    void OnStart() override { Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &InboxDemo::Fetch)); }
    // Asks again and again until the player is signed in, and so has an inbox.
    void Fetch() {
        Norvex::Services::Event()->AddEventHandler<InboxUpdateEvent>(this, &InboxDemo::OnInboxUpdated);
        StartRoutine(FetchUntilThere());
    }
    Routine FetchUntilThere() {
        const Norvex::ServiceRef<IInboxManager> inbox;
        while (inbox->Messages().empty()) {
            inbox->GetRemoteMessages();
            co_await WaitForSeconds(1);
        }
    }
    void OnInboxUpdated() {
        if (!Norvex::ServiceRef<IInboxManager>()->Messages().empty())
            list->SetActive(true);
    }

    Ref<SceneObject> list;
};
DESCRIBED_TYPE(InboxDemo, "Tarrowby.InboxDemo")

}
