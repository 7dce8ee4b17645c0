/*
 * Delays the start of the bootables: installing only subscribes to the announcement that Occasion
 * returns, and Initialize runs when it is raised.
 */
#include "Engine/Services/Launch/BootstrapInstaller.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void BootstrapInstaller::InstallBindings() { Occasion().Add(Delegate(this, &BootstrapInstaller::Initialize)); }

void BootstrapInstaller::Initialize() {
    // Matches the delegate added above by object and method. Without this, a second announcement
    // would start the bootables again.
    Occasion().Remove(Delegate(this, &BootstrapInstaller::Initialize));
    for (const Ref<AbstractBootableObject> &bootable : bootables) {
        if (bootable)
            bootable->Initialize();
        else
            Console::Error("BootstrapInstaller has a null bootable.");
    }
}

void BootstrapInstaller::Describe(TypeDescription<BootstrapInstaller> type) {
    type.Base<AssetInstaller>().Interface<IInitializable>().Fields<&BootstrapInstaller::bootables>();
}
DESCRIBED_TYPE(BootstrapInstaller, "Norvex.BootstrapInstaller")

}
