/*
 * Hands out the sprites of a list in rotation; the installer binds its configured list as an
 * instance for the game's services.
 */
#include "Engine/LiveEvents/Pvp/PortraitList.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Norvex {

Sprite *PortraitList::Next() {
    // The counter runs on and only the remainder picks the picture: with 3 pictures, the calls
    // give 0, 1, 2, 0.
    return Items().empty() ? nullptr : Items()[size_t(nextPortrait++) % Items().size()].Get();
}

void PortraitList::Describe(TypeDescription<PortraitList> type) { type.Base<AssetList<Ref<Sprite>>>(); }
DESCRIBED_TYPE(PortraitList, "Norvex.PortraitList")

class PortraitListInstaller final : public AssetInstaller {
public:
    static void Describe(TypeDescription<PortraitListInstaller> type) {
        type.Base<AssetInstaller>().Fields<&PortraitListInstaller::portraitList>();
    }

private:
    void InstallBindings() override { Services().BindInstance<PortraitList>(portraitList.Get()); }

    Ref<PortraitList> portraitList;
};
DESCRIBED_TYPE(PortraitListInstaller, "Norvex.PortraitListInstaller")

}
