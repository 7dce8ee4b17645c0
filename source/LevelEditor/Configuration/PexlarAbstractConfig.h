#pragma once

#include "LevelEditor/Configuration/PexlarTooltips.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"

namespace LevelEditor {

// The base of everything that configures the workbench. Each asset may have a tab of its own among the user's settings.
class PexlarAbstractConfig : public DataAsset {
public:
    struct UserSettingsInfo {
        // Without one there is no tab.
        std::string tabHeading;
        PexlarFuncRPC initializeSettings;
        PexlarFuncRPC initializeUI;
        PexlarFuncRPC applyChanges;

        static void Describe(TypeDescription<UserSettingsInfo> type);
    };

    virtual std::string_view ConfigKey() const = 0;
    virtual void Initialize() = 0;
    // Its file is about to be read anew. Trees, choosers and open dialogs know entries of its lists by their addresses.
    virtual void KeepEntries() {}
    // Files of the configuration have changed, or their assets have gone with the game: whatever was made of them is
    // made anew.
    virtual void ForgetContent() {}

    std::optional<std::string> GetTooltip(std::string_view section, std::string_view key) const;
    // Makes one index of all tables, the first one going before the others.
    void MergeTooltipDB();

    UserSettingsInfo userSettingsInfo;
    std::vector<Ref<PexlarTooltipDB>> tooltipDB;
    std::optional<PexlarTooltipIndexedDB> activeToolTipDB;

    static void Describe(TypeDescription<PexlarAbstractConfig> type);

protected:
    // For whoever still has one of these. The list goes on with copies.
    template <typename T>
    static void Keep(std::vector<T> &entries) {
        std::vector<T> copies = entries;
        KeepForGood(std::make_shared<std::vector<T>>(std::exchange(entries, std::move(copies))));
    }

private:
    static void KeepForGood(std::shared_ptr<void> entries);
};

}
