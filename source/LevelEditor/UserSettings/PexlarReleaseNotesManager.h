#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

#include <span>
#include <vector>

namespace Hostside {
class Label;
}

namespace Norvex {
class DesktopTabs;
class TextAsset;
}

namespace LevelEditor {

struct AssetTypeInfo;

// The page of release notes in the dialog of the user's settings: a tab for the whole workbench, and one for each type
// of assets that has notes. Addresses marked <link=URL> open in the browser.
class PexlarReleaseNotesManager final : public Component, public IPointerClickHandler {
public:
    // The type of assets whose notes are shown first when the dialog opens next.
    const AssetTypeInfo *AssetTypeOverride = nullptr;

    // Gathers all notes and shows them.
    void UpdateAll();
    // With format, the additional texts replace {0}, {1} ... in the note; otherwise they follow it.
    void SetData(const Norvex::TextAsset *noteAsset, std::span<const std::string> additionalText = {},
                 bool format = false);
    void UpdateUI();
    // Selects the tab for AssetTypeOverride, or else the general one. Called whenever the dialog opens.
    void SetReleaseNodeTab();
    void OnChangeReleaseNote(int32_t tabIdx);
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<PexlarReleaseNotesManager> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    const Norvex::TextAsset *FindFittingNote() const;

    Ref<Norvex::DesktopTabs> releaseNotesTabs;
    // The page of the first tab, which holds a text. All other tabs get copies of it.
    Ref<SceneObject> firstPage;
    // The notes on the whole workbench.
    Ref<Norvex::TextAsset> generalNotes;

    // The notes by the names of their assets, in the order in which they were added.
    std::vector<std::pair<std::string, std::string>> releaseNotesDB;
    Ref<Label> selectedTextArea;
};

}
