/*
 * Shows a large picture through a scaled copy whose pixels are drawn from the file together with
 * their halved levels, then copied to the graphics card a portion per frame. The constructor
 * starts the drawing, on another thread where it can, and hands its future to a StagedTexture,
 * whose routine waits for the result and uploads it. If the texture is needed earlier, OnItsOwn
 * completes the work at once through the same Upload, so both continue from the position in
 * `level` and `row`.
 */
#include "Hostside/Drawing/PreparedSprite.h"

#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Frames/Background.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

namespace {

// The picture in its sizes, each half the one before.
using DetailLevels = std::vector<Picture::Drawing>;

// A picture of 1024 by 512 gives 11 levels: 512 by 256 and so on down to 2 by 1, where the short
// side stays, and 1 by 1, which ends the loop.
DetailLevels DrawAllLevels(const std::string &file, const Vector2Int &size) {
    DetailLevels levels;
    levels.push_back(DrawOnce(file, size));
    while (levels.back().size != Vector2Int::One)
        levels.push_back(Halved(levels.back().size, levels.back().pixels));
    return levels;
}

// The picture's file; nullopt for small pictures, which need no preparation.
std::optional<std::string> LargeFileOf(const Sprite &sprite) {
    const Texture *texture = sprite.Texture();
    if (!texture || std::max(texture->Width(), texture->Height()) <= Atlas::largestImage)
        return std::nullopt;
    // The result is the contents of the file, not its path. If several files share the name, the
    // SVG is taken first.
    for (const char *extension : {".svg", ".png", ".jpg"}) {
        if (auto file = ContentLoader::Current().LoadText(texture->Name() + extension))
            return file;
    }
    return std::nullopt;
}

}

class PreparedSprite::StagedTexture final : public Texture, public RoutineOwner {
public:
    StagedTexture(const Vector2Int &size, std::future<DetailLevels> drawing)
        : Texture(size), drawing(std::move(drawing)) {}

    Routine UploadOverFrames() {
        // The future is no longer valid if OnItsOwn took the drawing in the meantime, and must not
        // be waited for then.
        co_await WaitUntil([this] {
            return !drawing.valid() || drawing.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
        });
        while (Graphics::Current() && !Upload(pixelsPerFrame))
            co_await NextFrame();
    }

private:
    static constexpr int pixelsPerFrame = 1 << 20;

    // Has to return a complete texture, so it blocks until the drawing is done, or makes a
    // deferred one on this thread, and copies all that is left.
    const GraphicsTexture *OnItsOwn() override {
        Upload(std::numeric_limits<int>::max());
        return onCard.get();
    }

    // Copies about `budget` further pixels to the graphics card. Returns true when all are there.
    bool Upload(int budget) {
        if (drawing.valid())
            TakeDrawing();
        while (budget > 0 && level < levels.size()) {
            const auto &[levelSize, pixels] = levels[level];
            // At least one row is copied, however small the budget, so each round makes progress.
            // With a budget of 1 << 20, a level of 2048 by 2048 gets 512 rows at a time and is
            // done after four. `row` returns to 0 when a level is complete, so the upper limit
            // stays at least 1.
            const int rows = std::clamp(budget / levelSize.x, 1, levelSize.y - row);
            onCard->Fill(int(level), {0, row, levelSize.x, rows}, pixels.data() + ptrdiff_t(row) * levelSize.x);
            budget -= rows * levelSize.x;
            row += rows;
            if (row == levelSize.y) {
                // Frees the pixels of the copied level. The vector keeps its length, which the
                // test for the end relies on.
                levels[level++] = {};
                row = 0;
            }
        }
        return level == levels.size();
    }

    // The future is invalid after get(), even if that throws, so Upload calls this once. After a
    // FormatError `levels` stays empty, Upload reports that all is copied, and one transparent
    // pixel takes the place of the picture.
    void TakeDrawing() {
        try {
            levels = drawing.get();
            onCard = std::make_unique<GraphicsTexture>(size, int(levels.size()));
        } catch (const FormatError &error) {
            Console::ContentError(Name() + ": " + error.Message());
            const Color32 nothing(0, 0, 0, 0);
            onCard = std::make_unique<GraphicsTexture>(Vector2Int::One, std::span(&nothing, 1), filter, wrap);
        }
    }

    std::future<DetailLevels> drawing;
    DetailLevels levels;
    std::unique_ptr<GraphicsTexture> onCard;
    // The position of the next pixels that are copied to the graphics card.
    size_t level = 0;
    int row = 0;
};

// The scale grows in steps, so that a window of nearly the same size finds the same drawing in the cache folder.
float PreparedSprite::DrawnScale(const Sprite &original, float pixelsOfUnit) {
    // For 30 pixels of the screen and 100 of the original per unit, 0.3 * 4 = 1.2 is rounded up to
    // 2, which gives a scale of 0.5. The limit of 1 also covers the default argument, the largest
    // float.
    return std::clamp(std::ceil(pixelsOfUnit / original.PixelsPerUnit() * 4) / 4, 0.25f, 1.0f);
}

static Vector2Int Scaled(const Vector2Int &size, float scale) { return Math::RoundToInt(Vector2(size) * scale); }

PreparedSprite::PreparedSprite(Sprite &original, float pixelsOfUnit)
    : original(&original), scale(DrawnScale(original, pixelsOfUnit)) {
    std::optional<std::string> file = LargeFileOf(original);
    if (!file)
        return;

    const Texture *source = original.Texture();
    const bool isAhead = Graphics::Current() && !SteppedTime::IsOn();
    const Vector2Int size = Scaled(source->Size(), scale);
    const auto draw = [file = std::move(*file), size] { return DrawAllLevels(file, size); };
    // A deferred drawing is made only when OnItsOwn asks for it, and no routine is started.
    texture = Owned<StagedTexture>(
        new StagedTexture(size, isAhead ? InBackground(draw) : std::async(std::launch::deferred, draw)));
    texture->SetName(source->Name());
    const Rect &rect = original.Rect();
    // The pivot becomes a fraction of the rectangle, which the scale doesn't change. Pixels per
    // unit shrink along with the rectangle, so the size in the world stays: 400 pixels at 100 per
    // unit and 200 at 50 are both 4 units.
    const Vector2 pivot(original.Pivot().x / rect.width, original.Pivot().y / rect.height);
    sprite = Sprite::Create(texture.get(), Rect(rect.Position() * scale, rect.Size() * scale), pivot,
                            original.PixelsPerUnit() * scale, original.Border() * scale);
    if (isAhead)
        upload = texture->StartRoutine(texture->UploadOverFrames());
}

// Defined here because StagedTexture is complete only in this file.
PreparedSprite::~PreparedSprite() = default;

// Uses the same scale and rounding as the constructor, so that both ask for the same size.
void PreparedSprite::DrawAhead(const Sprite &original, float pixelsOfUnit) {
    std::optional<std::string> file = LargeFileOf(original);
    if (!file || !Graphics::Current() || SteppedTime::IsOn())
        return;
    InBackground(
        [file = std::move(*file), size = Scaled(original.Texture()->Size(), DrawnScale(original, pixelsOfUnit))] {
            // Without the namespace, the name would find the static method of this class.
            Hostside::DrawAhead(file, size);
        });
}

}
