/*
 * Feeds opened links to DeepLinkFriendHelper whenever the player's profile is set or a link has
 * been processed, and once at startup. Each pass first moves a new install link into the player's
 * state, then tries the kept link, then any other link that the link service holds. Both attempts
 * report success through callbacks, which clear the flag of the kept link or mark the fresh one as
 * used.
 */
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Player/Sessions/DeepLinkProcessing.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Services/Bootable.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

namespace Tarrowby {

using Norvex::DeepLinkService;
using Norvex::ServiceRef;

// Accepts the invitation in a link that has opened the game. A link that brought the player to install the game is kept
// in his state, and tried again until it is accepted.
class DeepLinkHandler final : public Norvex::AbstractBootableObject {
public:
    void Initialize() override {
        const ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile> profiles;
        if (profiles)
            profiles->OnMyPlayerSet.Add(
                {this, [this](const Kelvane::WendalPlayerProfileSdk::PlayerPtr &) { Process(); }});
        Norvex::Services::Event()->AddEventHandler<Norvex::DeepLinkProcessedEvent>(this, &DeepLinkHandler::Process);
        // A link or profile may have arrived before the handlers were added, so one pass runs at
        // once.
        Process();
    }

    static void Describe(TypeDescription<DeepLinkHandler> type) { type.Base<AbstractBootableObject>(); }

private:
    static DeepLinkProcessing &Kept() { return *ServiceRef<User>()->GetComponent<DeepLinkProcessing>(); }

    void Process() {
        // The order matters: a link kept here is tried in the same pass, and ProcessFreshLink can
        // tell that it is pending.
        KeepInstallLink();
        ProcessInstallLink();
        ProcessFreshLink();
    }

    static void KeepInstallLink() {
        User &user = *ServiceRef<User>();
        const std::optional<std::string> link = ServiceRef<DeepLinkService>()->GetDeepLink();
        // Keeps a link only in an install session, up to unlocked level 3, and only if none was
        // kept before. The kept value stays after acceptance, so a second link never replaces it.
        if (!link || user.GetComponent<Sessions>()->SessionType() != Norvex::SessionType::Install ||
            user.UnlockedLevel() > 3 || !Kept().DeepLinkValueOnInstall().empty())
            return;
        Kept().SetDeepLinkValueOnInstall(*link);
        Kept().SetHasDeepLinkInstallToProcess(true);
        ServiceRef<DeepLinkService>()->MarkDeepLinkUsed();
        user.ApplyChanges();
    }

    static void ProcessInstallLink() {
        if (Kept().HasDeepLinkInstallToProcess())
            DeepLinkFriendHelper::TryAddFriendFromDeeplink(Kept().DeepLinkValueOnInstall(),
                                                           DeepLinkFriendHelper::INSTALL_CHANNEL,
                                                           [] { Kept().SetHasDeepLinkInstallToProcess(false); });
    }

    static void ProcessFreshLink() {
        const std::optional<std::string> link = ServiceRef<DeepLinkService>()->GetDeepLink();
        // A kept link that still waits for acceptance mustn't also be sent as a fresh one, under
        // the other channel. A different link goes through even while the kept one waits.
        const bool isPending = Kept().HasDeepLinkInstallToProcess() && link == Kept().DeepLinkValueOnInstall();
        if (link && !isPending)
            DeepLinkFriendHelper::TryAddFriendFromDeeplink(*link, DeepLinkFriendHelper::CHANNEL,
                                                           [] { ServiceRef<DeepLinkService>()->MarkDeepLinkUsed(); });
    }
};
DESCRIBED_TYPE(DeepLinkHandler, "Tarrowby.DeepLinkHandler")

}
