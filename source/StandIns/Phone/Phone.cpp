#include "StandIns/Phone/Phone.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Native/ISoftResetPlugin.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Scene/Stage.h"

namespace StandIns {

void Phone::RunLowOnMemory() { SystemMemory::Current().AnnounceLowMemory(); }

void Phone::DisplayInterstitial() { Norvex::AdMediation::Current().AnnounceInterstitial(); }

class SoftResetPlugin final : public Norvex::ISoftResetPlugin {
public:
    void performReset() override { Stage::Current().LoadScene("SoftReset"); }

    static void Describe(TypeDescription<SoftResetPlugin> type) { type.Interface<ISoftResetPlugin>(); }
};
DESCRIBED_TYPE(SoftResetPlugin, Norvex::ISoftResetPlugin::ClassName)

}
