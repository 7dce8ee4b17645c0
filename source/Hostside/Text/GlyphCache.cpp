#include "Hostside/Text/GlyphCache.h"

#include "Foundation/ProcessState.h"

#include <array>
#include <map>

namespace Hostside {

namespace {

struct Sets {
    std::map<std::pair<const FontFace *, GlyphStyle>, std::weak_ptr<GlyphSet>> all;
    // The newest sets are kept for a while, since their glyphs may soon be shown again.
    std::array<std::shared_ptr<GlyphSet>, 24> recent;
    size_t next = 0;
};
constinit ProcessWide<Sets> sets;

}

std::shared_ptr<GlyphSet> GlyphSet::For(const FontFace &face, const GlyphStyle &style) {
    Sets &known = sets.Get();
    std::weak_ptr<GlyphSet> &entry = known.all[{&face, style}];
    std::shared_ptr<GlyphSet> set = entry.lock();
    if (!set) {
        entry = set = std::make_shared<GlyphSet>(face, style);
        known.recent[known.next++ % known.recent.size()] = set;
        std::erase_if(known.all, [](const auto &other) { return other.second.expired(); });
    }
    return set;
}

const GlyphSet::Image *GlyphSet::Find(uint32_t glyph, int shift) {
    const auto [entry, isNew] = images.try_emplace(glyph * shifts + uint32_t(shift));
    Image &image = entry->second;
    // A known glyph is drawn again only if its picture was lost with a window.
    if (!isNew && (image.image || image.area.width == 0))
        return image.image ? &image : nullptr;
    Atlas *atlas = Atlas::Current();
    const GlyphPicture picture = face.Draw(glyph, style, float(shift) / shifts);
    const Vector2Int &size = picture.size;
    if (!atlas || size.x == 0 || size.y == 0 || std::max(size.x, size.y) > Atlas::largestImage)
        return nullptr;
    image.image = atlas->Add(size, picture.pixels);
    image.area = {picture.corner, size};
    return &image;
}

}
