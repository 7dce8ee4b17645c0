/*
 * Describes the theme types of a sale of two offers field by field and finds a theme by its key.
 * An installer holds pairs of key and theme, and each theme holds one look for the left offer and
 * one for the right. A look exists both as a plain struct and as an asset, and both describe their
 * common fields through one template.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersThemes.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

ScriptableDualOffersTheme *DualOffersThemeInstaller::GetScriptableDualOffersTheme(std::string_view key) const {
    // Searches in list order, so of two entries with the same key the first one wins.
    const auto found = std::ranges::find(themes, key, &DualOffersThemeTemplate::key);
    return found == themes.end() ? nullptr : found->theme.Get();
}

std::vector<std::string> DualOffersThemeInstaller::GetAvailableThemeKeys() const {
    std::vector<std::string> keys;
    // Keeps the list's order and any duplicates.
    std::ranges::transform(themes, std::back_inserter(keys), &DualOffersThemeTemplate::key);
    return keys;
}

// The two types have no common base that holds these fields, so the template relies on equal
// member names: renaming one in only one type stops this from compiling.
template <typename Theme>
static void DescribeBundleTheme(TypeDescription<Theme> &type) {
    type.template Field<&Theme::themeBackground>("themeBackground")
        .template Field<&Theme::titleBannerColor>("titleBannerColor")
        .template Field<&Theme::borderColor>("borderColor")
        .template Field<&Theme::titleKey>("titleKey")
        .template Field<&Theme::valueLabelColor>("valueLabelColor");
}
void DualOffersBundleTheme::Describe(TypeDescription<DualOffersBundleTheme> type) {
    DescribeBundleTheme(type);
    // Described apart from the common fields because the asset calls its material
    // valueLabelTextColor.
    type.Fields<&DualOffersBundleTheme::valueLabelTextMaterial>();
}
void ScriptableDualOffersBundleTheme::Describe(TypeDescription<ScriptableDualOffersBundleTheme> type) {
    type.Base<DataAsset>();
    DescribeBundleTheme(type);
    type.Fields<&ScriptableDualOffersBundleTheme::valueLabelTextColor>();
}
DESCRIBED_TYPE(ScriptableDualOffersBundleTheme, "Tarrowby.ScriptableDualOffersBundleTheme")

void ScriptableDualOffersTheme::Describe(TypeDescription<ScriptableDualOffersTheme> type) {
    using Self = ScriptableDualOffersTheme;
    type.Base<DataAsset>().Fields<&Self::offerLeft, &Self::offerRight, &Self::descriptionKey, &Self::vsTextColor>();
}
DESCRIBED_TYPE(ScriptableDualOffersTheme, "Tarrowby.ScriptableDualOffersTheme")

void DualOffersThemeTemplate::Describe(TypeDescription<DualOffersThemeTemplate> type) {
    type.Fields<&DualOffersThemeTemplate::key, &DualOffersThemeTemplate::theme>();
}
void DualOffersThemeInstaller::Describe(TypeDescription<DualOffersThemeInstaller> type) {
    type.Base<DataAsset>().Fields<&DualOffersThemeInstaller::themes>();
}
DESCRIBED_TYPE(DualOffersThemeInstaller, "Tarrowby.DualOffersThemeInstaller")

}
