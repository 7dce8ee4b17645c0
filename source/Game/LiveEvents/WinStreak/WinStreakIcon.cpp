#include "Game/Levels/SpriteDictionaries.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The icon beside the board that shows how far the streak of wins has come, and the boosters that it brings.
class WinStreakIcon final : public Norvex::AbstractBindableComponent {
public:
    // A row of icons. There is one row for each number of boosters.
    struct RewardIconList {
        std::vector<Ref<Image>> rewardIcons;

        size_t size() const { return rewardIcons.size(); }
        const Ref<Image> &operator[](size_t index) const { return rewardIcons[index]; }
        auto begin() const { return rewardIcons.begin(); }
        auto end() const { return rewardIcons.end(); }
        static void Describe(TypeDescription<RewardIconList> type) { type.Fields<&RewardIconList::rewardIcons>(); }
    };

    void Bind() override {
        const auto tierSprite = winStreakManager->GetCurrentTierSprite();
        if (tierSprite)
            tierSprite->WithValue(
                {this, [this](const Ref<Hostside::Sprite> &sprite) { tierIcon->SetSprite(sprite.Get()); }});
        const bool hasRewards = !rewardIcons.empty() && ShowRewards();
        Host()->SetActive(tierSprite || hasRewards);
    }
    void Unbind() override {}

    static void Describe(TypeDescription<WinStreakIcon> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&WinStreakIcon::tierIcon, &WinStreakIcon::boosterSpriteDictionary, &WinStreakIcon::rewardIcons>();
    }

private:
    // Shows the boosters. Returns false if there are none.
    bool ShowRewards() const {
        for (const RewardIconList &row : rewardIcons)
            for (const Ref<Image> &icon : row)
                icon->Host()->SetActive(false);
        const std::vector<std::string> boosters = winStreakManager->GetCurrentTierBoosters();
        if (boosters.empty())
            return false;
        // If there are more boosters than the longest row holds, the first are shown.
        const RewardIconList &row = rewardIcons[std::min(boosters.size(), rewardIcons.size()) - 1];
        for (size_t i = 0; i < std::min(row.size(), boosters.size()); ++i) {
            const BoosterSpritePair *sprites = boosterSpriteDictionary->TryGetValue(boosters[i]);
            row[i]->SetSprite(sprites ? sprites->Sprite() : nullptr);
            row[i]->Host()->SetActive(true);
        }
        return true;
    }

    Ref<Image> tierIcon;
    Ref<BoosterSpriteDictionary> boosterSpriteDictionary;
    std::vector<RewardIconList> rewardIcons;

    Norvex::ServiceRef<IWinStreakManager> winStreakManager;
};
DESCRIBED_TYPE(WinStreakIcon, "Tarrowby.WinStreakIcon")

}
