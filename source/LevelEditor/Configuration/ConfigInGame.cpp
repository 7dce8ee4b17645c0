/*
 * Returns the shared PexlarConfig, loading and registering it while none is set, so a failed load
 * is tried again at the next call.
 */
#include "LevelEditor/Configuration/ConfigInGame.h"

#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

namespace LevelEditor {

PexlarConfig *ConfigInGame() {
    if (!PexlarConfig::Instance())
        PexlarConfig::SetInstance(ContentLoader::Current().Load<PexlarConfig>("pexlar/Config").Get());
    return PexlarConfig::Instance();
}

}
