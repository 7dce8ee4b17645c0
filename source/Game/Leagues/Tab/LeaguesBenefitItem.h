#pragma once

#include "Game/Leagues/Tab/LeaguesBindable.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class LeaguesBenefitsBindable;

// What one tier brings: a line for each of its perks, then for each reward of a season.
class LeaguesBenefitItem final : public Component {
public:
    // The text and the picture of a perk or a reward. The text has a placeholder for the number.
    struct RewardData {
        // The name of a perk, the key of a reward, or "None" for a tier that brings nothing.
        std::string key;
        std::string description;
        Ref<Sprite> backgroundSprite;

        static void Describe(TypeDescription<RewardData> type);
    };

    // Lists the tier's perks and rewards, with the texts and pictures of the leagues' tab. Without a model there are no
    // rewards.
    void Initialize(const LeaguesModel *leaguesModel, const LeaguesBindable::TierInfo &itemData, int32_t tier);

    void SetImageColor(const Color &color);
    void SetTextColor(Material *mat);
    void LoadBenefitIcon(int32_t containerIndex, const std::string &key);
    void LoadSprite(const std::string &key, Image *img);

    static void Describe(TypeDescription<LeaguesBenefitItem> type);

private:
    // Fills the next free line, if there is one. If look is null, the line is taken but keeps its content.
    void AddLine(const RewardData *look, std::optional<float> number);

    Ref<Label> tierName;
    Ref<Label> tierRank;
    // Each line has the same index in these three lists.
    std::vector<Ref<SceneObject>> benefitContainer;
    std::vector<Ref<Image>> benefitIcon;
    std::vector<Ref<Label>> benefitDesc;
    std::vector<Ref<Graphic>> forImageColor;
    std::vector<Ref<Label>> forTextColor;
    std::vector<std::string> tierModifiers{"heartsCooldown", "maxHearts", "timedRewardBoosters"};

    size_t linesTaken = 0;
};

}
