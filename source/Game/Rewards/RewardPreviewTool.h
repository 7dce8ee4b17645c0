/*
 * Lets debug widgets preview a reward popup: a derived class passes a configuration and plain
 * reward models to ShowPopup, which wraps them as flow data, closes the menu and displays the
 * popup.
 */
#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"

#include <span>

namespace Tarrowby {

// Shows popups with rewards without granting them. The tool itself is their source.
class RewardPreviewTool : public AbstractDebugMenuWidget, public Norvex::IRewardSource {
public:
    explicit RewardPreviewTool(std::string_view id) : id(id) {}

    std::optional<std::string> Id() const override { return id; }
    // The id doubles as the display name, so the tool needs only one text.
    std::optional<std::string> DisplayName() const override { return id; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

protected:
    // Closes the menu, and shows the popup with these rewards.
    void ShowPopup(const std::shared_ptr<Norvex::UnifiedRewardPopupConfig> &config,
                   std::span<const Norvex::RewardModel> shown) {
        Norvex::UnifiedRewardPopupConfig::RewardList rewards;
        // Each model is copied into its own shared object, so the caller's span has to last only
        // for this call.
        for (const Norvex::RewardModel &reward : shown)
            rewards.push_back(
                std::make_shared<Norvex::RewardFlowData>(std::make_shared<Norvex::RewardModel>(reward), this));
        // The configuration must have its rewards before DisplayImmediate receives it.
        config->SetRewards(std::move(rewards));
        CloseDebugMenu();
        Norvex::Services::Popup()->DisplayImmediate(config);
    }

private:
    const std::string id;
};

}
