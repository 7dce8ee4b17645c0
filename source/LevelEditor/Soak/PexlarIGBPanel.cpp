/*
 * Fills a panel with one toggle for each known booster by copying a hidden template, and reads the
 * player's choice back from those copies. InitializePanel stores the booster's details in the
 * DataComponent of its toggle, and SelectedBooster goes from the group's active toggle to that
 * component, so the panel keeps no list of its own.
 */
#include "LevelEditor/Soak/PexlarIGBPanel.h"

#include "Engine/UI/Desktop/DesktopTooltip.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Fields/BlockSnapshotTaker.h"

namespace LevelEditor {

void PexlarIGBPanel::OnCreated() { defaultButton->Host()->SetActive(false); }

std::vector<PexlarIGBPanel::IGBInfo> PexlarIGBPanel::InitializePanel(const std::vector<std::string> &boosterNames) {
    std::vector<IGBInfo> found;
    // The old toggles go first, even when no configuration is loaded, so that a repeated call
    // doesn't add a second set.
    for (Transform *const old : container->Children())
        Destroy(old->Host());
    if (!PexlarConfig::Instance())
        return found;
    Host()->SetActive(true);
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    for (const std::string &name : config ? boosterNames : std::vector<std::string>()) {
        const auto &known = config->soakTesterSetup.availableIGBs;
        // A name that the configuration lacks is skipped, so the result can be shorter than
        // boosterNames but keeps its order.
        const auto info = std::ranges::find(known, name, &IGBInfo::boosterName);
        if (info == known.end())
            continue;
        found.push_back(*info);
        SceneObject *const button = Instantiate(defaultButton->Host(), container.Get());
        button->SetActive(true);
        button->GetComponent<DataComponent>()->data = *info;
        Toggle *const toggle = button->GetComponentInChildren<Toggle>();
        if (auto *const off = dynamic_cast<Image *>(toggle->TargetGraphic()))
            off->SetSprite(info->buttonIconOff.Get());
        if (auto *const on = dynamic_cast<Image *>(toggle->Mark()))
            on->SetSprite(info->buttonIconOn.Get());
        if (auto *const tooltip = button->GetComponent<Norvex::DesktopTooltip>())
            tooltip->SetText(name);
    }
    return found;
}

const PexlarIGBPanel::IGBInfo *PexlarIGBPanel::SelectedBooster() const {
    const Toggle *const chosen = toggleGroup->Active();
    const auto *const data = chosen ? chosen->Host()->GetComponentInParent<DataComponent>() : nullptr;
    // The pointer leads into the toggle's own component, so don't keep it beyond the next
    // InitializePanel, which destroys the toggles.
    return data ? std::any_cast<IGBInfo>(&data->data) : nullptr;
}

void PexlarIGBPanel::Describe(TypeDescription<PexlarIGBPanel> type) {
    type.Base<Component>()
        .Fields<&PexlarIGBPanel::defaultButton, &PexlarIGBPanel::container, &PexlarIGBPanel::toggleGroup>()
        .Methods<&PexlarIGBPanel::ForceShuffle, &PexlarIGBPanel::ChargePowers, &PexlarIGBPanel::ExitCurrentGame>();
}
DESCRIBED_TYPE(PexlarIGBPanel, "LevelEditor.PexlarIGBPanel")

}
