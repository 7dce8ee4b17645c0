/*
 * Chooses between a theme's texts, pictures, colours and materials for the daily reward and the
 * usual ones. The caller passes the usual value, and the private Themed() overloads replace it
 * only if there is a theme that has filled in the field. Colours and outline materials skip
 * Themed(), as they follow other rules. The class has no fields of its own and asks ThemeData() on
 * each call.
 */
#pragma once

#include "Game/Themes/MapThemeData.h"
#include "Game/Themes/ThemeBinder.h"

namespace Tarrowby {

// What a theme changes about the daily reward. If there is no themed value, the Get functions return the usual one,
// which they are given, and the TryGet functions return null.
class DailyRewardThemeDataAccessor final : public ThemeDataAccessor<DailyRewardThemeData> {
public:
    using Data = DailyRewardThemeData;
    using Key = std::string;

    Key GetThemedTitleKey(const Key &usual) const { return Themed(&Data::themedTitleKey, usual); }

    // --- What Junior says ---

    Key GetThemedJuniorGoodMorningKey(const Key &usual) const {
        // Each greeting falls back by itself: a theme with only a morning text leaves the
        // afternoon, evening and night ones as usual.
        return Themed(&Data::themedJuniorGoodMorningKey, usual);
    }
    Key GetThemedJuniorGoodAfternoonKey(const Key &usual) const {
        return Themed(&Data::themedJuniorGoodAfternoonKey, usual);
    }
    Key GetThemedJuniorGoodEveningKey(const Key &usual) const {
        return Themed(&Data::themedJuniorGoodEveningKey, usual);
    }
    Key GetThemedJuniorGoodNightKey(const Key &usual) const { return Themed(&Data::themedJuniorGoodNightKey, usual); }
    Key GetThemedJuniorWakeLateKey(const Key &usual) const { return Themed(&Data::themedJuniorWakeLateKey, usual); }
    Key GetThemedJuniorWakeEarlyKey(const Key &usual) const { return Themed(&Data::themedJuniorWakeEarlyKey, usual); }
    Key GetThemedJuniorMissedDayKey(const Key &usual) const { return Themed(&Data::themedJuniorMissedDayKey, usual); }
    Key GetThemedJuniorStartAgainKey(const Key &usual) const { return Themed(&Data::themedJuniorStartAgainKey, usual); }
    Key GetThemedJuniorKeptStreakKey(const Key &usual) const { return Themed(&Data::themedJuniorKeptStreakKey, usual); }
    Key GetThemedJuniorCongratsKey(const Key &usual) const { return Themed(&Data::themedJuniorCongratsKey, usual); }
    Key GetThemedJuniorSpecialStreakCongratsKey(const Key &usual) const {
        return Themed(&Data::themedJuniorSpecialStreakCongratsKey, usual);
    }
    Key GetThemedJuniorCollected1Key(const Key &usual) const { return Themed(&Data::themedJuniorCollected1Key, usual); }
    Key GetThemedJuniorCollected2Key(const Key &usual) const { return Themed(&Data::themedJuniorCollected2Key, usual); }

    // --- Pictures ---

    Sprite *GetJuniorChefSpriteIdle(Sprite *usual) const { return Themed(&Data::juniorChefSpriteIdle, usual); }
    // The poses fall back one by one, too, so a theme with only some of them is shown together
    // with the usual ones.
    Sprite *GetJuniorChefSpriteSad(Sprite *usual) const { return Themed(&Data::juniorChefSpriteSad, usual); }
    Sprite *GetJuniorChefSpriteMixing(Sprite *usual) const { return Themed(&Data::juniorChefSpriteMixing, usual); }
    Sprite *GetJuniorChefSpriteCelebrate(Sprite *usual) const {
        return Themed(&Data::juniorChefSpriteCelebrate, usual);
    }
    Sprite *GetTopBackgroundSprite(Sprite *usual) const { return Themed(&Data::topBackgroundSprite, usual); }
    Sprite *GetDailyPageBadgeSprite(Sprite *usual) const { return Themed(&Data::dailyPageBadgeSprite, usual); }
    Sprite *GetLeftRibbonSprite(Sprite *usual) const { return Themed(&Data::leftRibbonSprite, usual); }
    // Independent of the left ribbon: a theme that sets just one side is paired with the usual
    // picture on the other.
    Sprite *GetRightRibbonSprite(Sprite *usual) const { return Themed(&Data::rightRibbonSprite, usual); }

    // --- Colours. A theme has all of them. ---

    Color GetBaseRibbonColor(const Color &usual) const { return ThemeData() ? ThemeData()->baseRibbonColor : usual; }
    // A colour has no empty value to test for, so the theme's colour counts even if it was left at
    // its default.
    Color GetStreakTextColor(const Color &usual) const { return ThemeData() ? ThemeData()->streakTextColor : usual; }
    Color GetRewardGroupBackgroundColor(const Color &usual) const {
        return ThemeData() ? ThemeData()->rewardGroupBackgroundColor : usual;
    }

    // --- Outlines of the streak ---

    Material *TryGetDayNumberTextOutlineMaterial() const {
        // Null means either no theme or a theme without this material, and the caller can't tell
        // which. It has to check before using the result.
        return ThemeData() ? ThemeData()->dayNumberTextOutlineMaterial.Get() : nullptr;
    }
    Material *TryGetDaysWordTextOutlineMaterial() const {
        return ThemeData() ? ThemeData()->daysWordTextOutlineMaterial.Get() : nullptr;
    }

private:
    // The pointer to member lets one function serve all the text keys. An empty key counts as not
    // themed. The result is a copy, so it stays valid after the theme or the caller's string is
    // gone.
    Key Themed(Key Data::*field, const Key &usual) const {
        // The test for a theme has to come first, as && then skips the access through a null
        // pointer. The parentheses are needed because .empty() would otherwise bind to field.
        return ThemeData() && !(ThemeData()->*field).empty() ? ThemeData()->*field : usual;
    }
    // The type of the field picks this overload. A null usual picture is returned as it is, so the
    // result can be null.
    Sprite *Themed(Ref<Sprite> Data::*field, Sprite *usual) const {
        return ThemeData() && ThemeData()->*field ? (ThemeData()->*field).Get() : usual;
    }
};

}
