#pragma once

#include "LevelEditor/Configuration/PexlarTooltips.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"

namespace LevelEditor {

// The base class of all assets that configure the workbench. Each asset may have its own tab in the dialog for user
// settings.
class PexlarAbstractConfig : public DataAsset {
public:
    struct UserSettingsInfo {
        // If the heading is empty, the asset has no tab in the dialog for user settings.
        std::string tabHeading;
        PexlarFuncRPC initializeSettings;
        PexlarFuncRPC initializeUI;
        PexlarFuncRPC applyChanges;

        static void Describe(TypeDescription<UserSettingsInfo> type);
    };

    virtual std::string_view ConfigKey() const = 0;
    virtual void Initialize() = 0;
    // Called before the file is read again. Entries of lists must stay alive, as trees, choosers and open dialogs point
    // to them.
    virtual void KeepEntries() {}
    // Called when files of the configuration have changed, or their assets were unloaded with the game. Clears whatever
    // was made from these assets.
    virtual void ForgetContent() {}

    std::optional<std::string> GetTooltip(std::string_view section, std::string_view key) const;
    // Merges all tables of tooltips into one index. Each tooltip comes from the first table that has it.
    void MergeTooltipDB();

    UserSettingsInfo userSettingsInfo;
    std::vector<Ref<PexlarTooltipDB>> tooltipDB;
    std::optional<PexlarTooltipIndexedDB> activeToolTipDB;

    static void Describe(TypeDescription<PexlarAbstractConfig> type);

protected:
    // Keeps the current entries alive for good, as other objects point to them. The list gets copies in their place.
    template <typename T>
    static void Keep(std::vector<T> &entries) {
        std::vector<T> copies = entries;
        KeepForGood(std::make_shared<std::vector<T>>(std::exchange(entries, std::move(copies))));
    }

private:
    static void KeepForGood(std::shared_ptr<void> entries);
};

}
