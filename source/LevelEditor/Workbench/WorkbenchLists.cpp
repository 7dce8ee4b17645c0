/*
 * Passes three requests on to the configurations in the workbench's configDB: keep entries, forget
 * content, and read changed files again. Without a PexlarConfig instance the list is empty, so the
 * functions do nothing and TakeOver returns false.
 */
#include "LevelEditor/Workbench/WorkbenchLists.h"

#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include <algorithm>

namespace LevelEditor::WorkbenchLists {

static std::vector<Ref<PexlarAbstractConfig>> Parts() {
    // Returns a copy of the list, so a loop over it isn't disturbed if a part's call changes
    // configDB.
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->configDB : std::vector<Ref<PexlarAbstractConfig>>();
}

void KeepEntries(std::string_view path) {
    for (const Ref<PexlarAbstractConfig> &part : Parts()) {
        if (part && part->Identifier() + ".json" == path)
            part->KeepEntries();
    }
}

void ForgetContent() {
    for (const Ref<PexlarAbstractConfig> &part : Parts()) {
        if (part)
            part->ForgetContent();
    }
}

bool TakeOver(const PexlarAssetPostprocessor::Paths &changed) {
    bool isMeant = false;
    for (const Ref<PexlarAbstractConfig> &part : Parts()) {
        if (!part || changed.empty() ||
            std::ranges::count(changed.front(), PexlarAssetDatabase::GetAssetPath(part.Get())) == 0)
            continue;
        // Set before Initialize, so a file that fails to load still counts as handled and the
        // content is forgotten all the same.
        isMeant = true;
        try {
            part->Initialize();
        } catch (const Error &error) {
            PexlarConfig::Instance()->ShowNotifyAutohide(part->Identifier() + ": " + error.Message(), 8,
                                                         Norvex::NotifySequence::None, Norvex::InfoType::Error);
        }
    }
    if (isMeant)
        ForgetContent();
    return isMeant;
}

}
