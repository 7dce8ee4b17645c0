/*
 * Answers each question about a badge's notices from a new call of Notices() and keeps no list
 * between calls, so an id that SliderIds gave out may be gone by the time PlaySlideOut gets it.
 */
#include "Game/Map/Badges/BadgeWithNotices.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"

namespace Tarrowby {

void BadgeNotice::SlideOut(StandardBadgeSliderController &slider, bool slideLeft,
                           StandardBadgeSliderController::OnOut onComplete) const {
    slider.SlideOut(textKey.empty() ? text : Norvex::Services::Translation()->Translate(textKey), skin, slideLeft,
                    std::move(onComplete));
    mark();
}

std::vector<std::string> BadgeWithNotices::SliderIds() const {
    std::vector<std::string> ids;
    for (const BadgeNotice &notice : Notices())
        ids.emplace_back(notice.id);
    return ids;
}

bool BadgeWithNotices::IsSliderPlayable(std::string_view sliderId) const {
    return std::ranges::any_of(Notices(),
                               [&](const BadgeNotice &notice) { return notice.id == sliderId && notice.isPlayable; });
}

void BadgeWithNotices::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    const std::vector<BadgeNotice> notices = Notices();
    // An unknown id falls back to an empty BadgeNotice: with neither key nor text, the slider
    // reports false to onComplete and shows nothing.
    const auto found = std::ranges::find(notices, sliderId, &BadgeNotice::id);
    (found == notices.end() ? BadgeNotice() : *found).SlideOut(Slider(), SlidesLeft(), std::move(onComplete));
}

}
