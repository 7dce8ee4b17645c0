/*
 * Describes the themed look as a data asset with its four fields, among them the themeId that
 * HuntPVPModel matches on.
 */
#include "Game/LiveEvents/BerryHunt/PVPThemedConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PVPThemedConfig::Describe(TypeDescription<PVPThemedConfig> type) {
    type.Base<DataAsset>()
        .Fields<&PVPThemedConfig::themeId, &PVPThemedConfig::eventIconKey, &PVPThemedConfig::characterRTS,
                &PVPThemedConfig::progressBadgeBacking>();
}
DESCRIBED_TYPE(PVPThemedConfig, "Tarrowby.PVPThemedConfig")

}
