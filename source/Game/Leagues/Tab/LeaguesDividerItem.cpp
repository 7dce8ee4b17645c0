/*
 * Gives a line in a list its text and colours. Initialize picks a translation key by the kind of
 * the line, translates it and writes the result to the label. The colour setters may be called in
 * any order, and do nothing where their widget is not set.
 */
#include "Game/Leagues/Tab/LeaguesDividerItem.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void LeaguesDividerItem::Initialize(std::string_view nextRank) {
    if (!descText)
        return;
    const bool isZone = dividerType != Type::tier;
    const std::string &key = !isZone                        ? tiersTranslateKey
                             : dividerType == Type::promote ? promoteTranslateKey
                                                            : demoteTranslateKey;
    // Without a key nothing is translated, so a line can be drawn with no wording of its own. The
    // group's name goes to the translation as its argument.
    const std::string text = key.empty() ? "" : Norvex::Services::Translation()->Translate(key, nextRank);
    descText->SetText(std::string(isZone ? nextRank : "") + text);
}

void LeaguesDividerItem::SetImageBackgroundColor(const Color &color) {
    if (imageBackground)
        imageBackground->SetColor(color);
}
void LeaguesDividerItem::SetTextColor(Material *material) {
    if (descText)
        descText->SetSharedMaterial(material);
}
void LeaguesDividerItem::SetTextColor(const Color &color) {
    if (descText)
        descText->SetOutlineColor(color);
}

void LeaguesDividerItem::Describe(TypeDescription<LeaguesDividerItem> type) {
    type.Base<Component>()
        .Fields<&LeaguesDividerItem::dividerType, &LeaguesDividerItem::imageBackground, &LeaguesDividerItem::descText,
                &LeaguesDividerItem::promoteTranslateKey, &LeaguesDividerItem::demoteTranslateKey,
                &LeaguesDividerItem::tiersTranslateKey>();
}
// A kind added to Type needs a name here as well, and a choice of key in Initialize.
DESCRIBED_ENUM(LeaguesDividerItem::Type, "Tarrowby.LeaguesDividerItem.Type",
               {"promote", LeaguesDividerItem::Type::promote}, {"demote", LeaguesDividerItem::Type::demote},
               {"tier", LeaguesDividerItem::Type::tier})
DESCRIBED_TYPE(LeaguesDividerItem, "Tarrowby.LeaguesDividerItem")

}
