#include "Game/Player/Records/PendingPurchases.h"

#include "Engine/Store/StorekitManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Installs the store with the game's own list of pending purchases. The list is created at once, so that these
// purchases are recovered before anybody buys.
class GameStoreInstaller final : public Norvex::StorekitManagerInstaller {
public:
    static void Describe(TypeDescription<GameStoreInstaller> type) { type.Base<StorekitManagerInstaller>(); }

private:
    void BindPendingPurchases() override {
        Services().Bind<Norvex::IPendingPurchases, State::PendingPurchases>().NonLazy();
    }
};
DESCRIBED_TYPE(GameStoreInstaller, "Tarrowby.GameStoreInstaller")

}
