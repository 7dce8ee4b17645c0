/*
 * Gathers release notes under their assets' names, shows a tab for each entry, selects the one
 * that fits the requested asset type, and opens addresses found in notes. SetReleaseNodeTab drives
 * a full pass: UpdateAll fills releaseNotesDB through SetData, UpdateUI turns the entries into
 * tabs, and FindFittingNote gives the note whose tab is to be selected. OnChangeReleaseNote keeps
 * the current tab's label in selectedTextArea, where OnPointerClick looks for links.
 * GetReleaseNotesURL and ShowReleaseNotes serve callers outside the page: they lead straight to an
 * address or to the dialog's page of notes.
 */
#include "LevelEditor/UserSettings/PexlarReleaseNotesManager.h"

#include "Engine/Assets/TextAsset.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/UserSettings/CopiedPages.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor {

using Norvex::DesktopTabs;
using Norvex::TextAsset;

void PexlarReleaseNotesManager::OnCreated() {
    // Connected before SetReleaseNodeTab runs, so that a selection made there can already set
    // selectedTextArea.
    releaseNotesTabs->OnTabSelect.Add(Delegate(this, &PexlarReleaseNotesManager::OnChangeReleaseNote));
    PexlarConfig::Instance()->onOpenUserSettingsDialog.Add(
        Delegate(this, &PexlarReleaseNotesManager::SetReleaseNodeTab));
    // If the dialog opened on another page, this one has missed onOpenUserSettingsDialog.
    SetReleaseNodeTab();
}

void PexlarReleaseNotesManager::OnDestroyed() {
    // The configuration may be gone by now, hence the test. While it exists, it must not keep a
    // delegate to this destroyed component.
    if (PexlarConfig *const config = PexlarConfig::Instance())
        config->onOpenUserSettingsDialog.Remove(Delegate(this, &PexlarReleaseNotesManager::SetReleaseNodeTab));
}

// --- Gathering ---

void PexlarReleaseNotesManager::SetData(const TextAsset *noteAsset, std::span<const std::string> additionalText,
                                        bool format) {
    if (!noteAsset)
        return;
    std::string text = noteAsset->Text();
    // With the text "b", the note "A {0}" becomes "A b" if format is set, and "A {0}b" otherwise.
    for (size_t i = 0; i < additionalText.size(); ++i)
        text = format ? Replace(text, "{" + std::to_string(i) + "}", additionalText[i]) : text + additionalText[i];
    // The asset's name is the key and later the tab's name. A second note of the same name
    // replaces the text but keeps the position of the first, so repeated updates add no duplicate
    // tabs.
    const auto known =
        std::ranges::find(releaseNotesDB, noteAsset->Name(), &std::pair<std::string, std::string>::first);
    if (known == releaseNotesDB.end())
        releaseNotesDB.emplace_back(noteAsset->Name(), std::move(text));
    else
        known->second = std::move(text);
}

// Returns null if there is no inspector or it has no notes. SetData skips null, so such a type
// adds no tab.
static const TextAsset *NotesOfInspector(const AssetTypeInfo &type) {
    return type.inspector ? type.inspector->releaseNotes.Get() : nullptr;
}

void PexlarReleaseNotesManager::UpdateAll() {
    const PexlarConfigMain &main = *PexlarConfig::Instance()->MainConfig();
    std::vector<std::string> additionalText;
    if (const TextAsset *const own = main.uiSettings.perProjectGeneralReleaseNotes.Get())
        additionalText.push_back(own->Text());
    if (main.rpcDefs.getGameVersionRPC.IsValid()) {
        // The version is left out if the call fails or yields something other than text, or an
        // empty text. The notes are shown all the same.
        const PexlarError version = main.rpcDefs.getGameVersionRPC.ExecuteStatic({});
        if (version.NoError() && version.data.IsText() && !version.data.AsText().empty())
            additionalText.emplace_back(version.data.AsText());
    }
    // The general notes go in first, so that on the first pass they get the first tab.
    SetData(generalNotes.Get(), additionalText, true);
    // A type's own notes take precedence here; the inspector's serve only as a fallback.
    for (const AssetTypeInfo &type : main.assetTypes)
        SetData(type.releaseNotes ? type.releaseNotes.Get() : NotesOfInspector(type));
    UpdateUI();
}

// --- Showing ---

static Label *TextOn(const SceneObject *page) { return page ? page->GetComponentInChildren<Label>(true) : nullptr; }

void PexlarReleaseNotesManager::UpdateUI() {
    if (releaseNotesDB.empty())
        return;
    // Tab i shows entry i of releaseNotesDB, so there must be at least as many tabs as entries.
    std::vector<DesktopTabs::Tab> tabs = TabsWithPages(*releaseNotesTabs, releaseNotesDB.size(), firstPage.Get());
    for (size_t i = 0; i < releaseNotesDB.size(); ++i) {
        tabs[i]->name = releaseNotesDB[i].first;
        if (Label *const text = TextOn(tabs[i]->tabObject.Get()))
            text->SetText(releaseNotesDB[i].second);
    }
    releaseNotesTabs->SetTabObjects(std::move(tabs));
}

// Returns the notes to show first: those of the asset type's inspector or, if it has no inspector, its own. Without
// such notes, returns the general ones.
const TextAsset *PexlarReleaseNotesManager::FindFittingNote() const {
    const AssetTypeInfo *const type = AssetTypeOverride;
    const TextAsset *note = nullptr;
    if (type)
        note = type->inspector ? NotesOfInspector(*type) : type->releaseNotes.Get();
    return note ? note : generalNotes.Get();
}

void PexlarReleaseNotesManager::SetReleaseNodeTab() {
    // The tabs must exist before one can be searched for by name.
    UpdateAll();
    const TextAsset *const note = FindFittingNote();
    // The override counts for one pass only; the next one falls back to the general notes unless
    // it is set again.
    AssetTypeOverride = nullptr;
    const std::vector<DesktopTabs::Tab> &tabs = releaseNotesTabs->TabObjects();
    // Works because UpdateUI names each tab after its note's asset. Without a note or a match, the
    // selection stays as it is.
    const auto fitting =
        std::ranges::find_if(tabs, [note](const DesktopTabs::Tab &tab) { return note && tab->name == note->Name(); });
    if (fitting != tabs.end())
        releaseNotesTabs->SelectTab(*fitting);
}

void PexlarReleaseNotesManager::OnChangeReleaseNote(int32_t tabIdx) {
    // An index out of range makes at() throw. A tab without a page or label leaves
    // selectedTextArea empty, and clicks are then ignored.
    selectedTextArea = TextOn(releaseNotesTabs->TabObjects().at(size_t(tabIdx))->tabObject.Get());
}

// Returns the address of a link: the text between its tags. The first link has the number 0.
static std::string AddressOfLink(const std::string &text, int number) {
    size_t begin = 0;
    // Each further search starts one character after the last match, or it would find the same
    // link again. Links of every kind count, as the number comes from FindLink.
    for (int i = 0; i <= number && begin != std::string::npos; ++i)
        begin = text.find("<link=", begin + (i > 0));
    begin = begin == std::string::npos ? begin : text.find('>', begin);
    const size_t end = text.find("</link>", std::min(begin, text.size()));
    // In "<link=URL>a</link>" the tag's end is at 9 and the closing tag at 11, so one character
    // from 10 on is taken: "a". If any part isn't found, end is npos and the result is empty.
    return end == std::string::npos ? "" : text.substr(begin + 1, end - begin - 1);
}

void PexlarReleaseNotesManager::OnPointerClick(PointerEvent &event) {
    if (!selectedTextArea || !selectedTextArea->IsActiveAndEnabled())
        return;
    const int link = selectedTextArea->FindLink(event.position, event.hit.camera.Get());
    // "URL" only marks the link as an address; the address itself is the link's text.
    if (link >= 0 && selectedTextArea->LinkId(link) == "URL")
        Device::OpenAddress(AddressOfLink(selectedTextArea->Text(), link));
}

// --- Opening notes: functions that lower modules declare and call ---

std::optional<std::string> AssetTypeInfo::GetReleaseNotesURL() const {
    const TextAsset *const notes = releaseNotes ? releaseNotes.Get() : NotesOfInspector(*this);
    if (!notes) {
        if (PexlarConfig *const config = PexlarConfig::Instance())
            config->ShowNotifyAutohide("Release notes not assigned for " + assetType, 3, Norvex::NotifySequence::None,
                                       Norvex::InfoType::Error);
        return std::nullopt;
    }
    constexpr std::string_view opening = "<link=URL>", closing = "</link>";
    const std::string text = notes->Text();
    const size_t start = text.find(opening), end = text.find(closing);
    // Also covers a closing tag that stands before the opening one, for which the length below
    // would wrap around.
    if (start == std::string::npos || end == std::string::npos || end < start)
        return std::nullopt;
    return text.substr(start + opening.size(), end - start - opening.size());
}

void PexlarUtils::ShowReleaseNotes(const AssetTypeInfo *assetTypeInfo, bool openURL) {
    PexlarConfig &config = *PexlarConfig::Instance();
    if (!assetTypeInfo) {
        config.ShowNotifyAutohide("Invalid asset type when showing release notes", 3, Norvex::NotifySequence::None,
                                  Norvex::InfoType::Error);
        return;
    }
    const std::optional<std::string> address = openURL ? assetTypeInfo->GetReleaseNotesURL() : std::nullopt;
    // An empty link, "<link=URL></link>", yields an empty address. Then, as without any address,
    // the dialog opens instead.
    if (address && !address->empty()) {
        Device::OpenAddress(*address);
        return;
    }
    const Transform *const place = config.canvasScaler ? config.canvasScaler->GetTransform() : nullptr;
    DialogUserSettings::Open(TopmostCanvas(place), assetTypeInfo)
        ->SettingsTabs()
        ->SelectTab(int32_t(DialogUserSettings::ETabs::ReleaseNotes));
}

void PexlarReleaseNotesManager::Describe(TypeDescription<PexlarReleaseNotesManager> type) {
    // These are the references which this code reads but never assigns. The remaining fields are
    // filled while the page runs.
    type.Base<Component>()
        .Fields<&PexlarReleaseNotesManager::releaseNotesTabs, &PexlarReleaseNotesManager::firstPage,
                &PexlarReleaseNotesManager::generalNotes>();
}
DESCRIBED_TYPE(PexlarReleaseNotesManager, "LevelEditor.PexlarReleaseNotesManager")

}
