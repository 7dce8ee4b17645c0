#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A line across a list of the leagues: between the zones of the standings, or under a group of tiers.
class LeaguesDividerItem final : public Component {
public:
    enum class Type : int32_t { promote, demote, tier };

    // Sets the line's text. nextRank is the name of the group of tiers above the line; leave it empty between zones.
    void Initialize(std::string_view nextRank);

    void SetImageBackgroundColor(const Color &color);
    // A material replaces the text's font material; a colour only changes the text's outline.
    void SetTextColor(Material *material);
    void SetTextColor(const Color &color);
    Image *ImageBacking() const { return imageBackground.Get(); }

    static void Describe(TypeDescription<LeaguesDividerItem> type);

private:
    Type dividerType = Type::promote;
    Ref<Image> imageBackground;
    Ref<Label> descText;
    std::string promoteTranslateKey;
    std::string demoteTranslateKey;
    std::string tiersTranslateKey;
};

}
