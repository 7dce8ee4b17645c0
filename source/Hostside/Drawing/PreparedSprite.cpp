#include "Hostside/Drawing/PreparedSprite.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Scene/ContentLoader.h"

#include <future>

namespace Hostside {

namespace {

// The picture in its sizes, each half the one before.
using DetailLevels = std::vector<Picture::Drawing>;

DetailLevels DrawAllLevels(const std::string &file, const Vector2Int &size) {
    DetailLevels levels;
    levels.push_back(DrawOnce(file, size));
    while (levels.back().size != Vector2Int::One)
        levels.push_back(Halved(levels.back().size, levels.back().pixels));
    return levels;
}

bool HasArrived(const std::future<DetailLevels> &drawing) {
    return drawing.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

// Nobody wants these any more, but ending one would wait for its thread.
constinit ProcessWide<std::vector<std::future<DetailLevels>>> abandonedDrawings;

// The room on the card that the last one to end has left. Making it anew costs a software driver several frames. All
// that live share it, so it is freed with the last of them.
struct SpareTexture {
    Vector2Int size;
    std::unique_ptr<GraphicsTexture> onCard;
};
constinit ProcessWide<std::weak_ptr<SpareTexture>> spareTexture;

std::shared_ptr<SpareTexture> ShareSpareTexture() {
    std::shared_ptr<SpareTexture> spare = spareTexture.Get().lock();
    if (!spare)
        spareTexture.Get() = spare = std::make_shared<SpareTexture>();
    return spare;
}

std::optional<std::string> PictureFileOf(const Texture &texture) {
    for (const char *extension : {".svg", ".png", ".jpg"}) {
        if (auto file = ContentLoader::Current().LoadText(texture.Name() + extension))
            return file;
    }
    return std::nullopt;
}

}

class PreparedSprite::StagedTexture final : public Texture, public RoutineOwner {
public:
    StagedTexture(const Vector2Int &size, std::string file, std::launch when)
        : Texture(size), drawing(std::async(when, DrawAllLevels, std::move(file), size)) {}

    ~StagedTexture() override {
        if (drawing.valid() && !HasArrived(drawing))
            abandonedDrawings.Get().push_back(std::move(drawing));
        if (!levels.empty())
            *spare = {size, std::move(onCard)};
    }

    Routine UploadOverFrames() {
        co_await WaitUntil([this] { return !drawing.valid() || HasArrived(drawing); });
        std::erase_if(abandonedDrawings.Get(), HasArrived);
        while (Graphics::Current() && !Upload(pixelsPerFrame))
            co_await NextFrame();
    }

private:
    static constexpr int pixelsPerFrame = 1 << 20;

    const GraphicsTexture *OnItsOwn() override {
        Upload(std::numeric_limits<int>::max());
        return onCard.get();
    }

    // About so many pixels more. True when all are on the card.
    bool Upload(int budget) {
        if (drawing.valid())
            TakeDrawing();
        while (budget > 0 && level < levels.size()) {
            const auto &[levelSize, pixels] = levels[level];
            const int rows = std::clamp(budget / levelSize.x, 1, levelSize.y - row);
            onCard->Fill(int(level), {0, row, levelSize.x, rows}, pixels.data() + ptrdiff_t(row) * levelSize.x);
            budget -= rows * levelSize.x;
            row += rows;
            if (row == levelSize.y) {
                levels[level++] = {};
                row = 0;
            }
        }
        return level == levels.size();
    }

    void TakeDrawing() {
        try {
            levels = drawing.get();
            const bool spareFits = spare->onCard && !spare->onCard->IsLost() && spare->size == size;
            onCard = spareFits ? std::move(spare->onCard) : std::make_unique<GraphicsTexture>(size, int(levels.size()));
        } catch (const FormatError &error) {
            Console::ContentError(Name() + ": " + error.Message());
            const Color32 nothing(0, 0, 0, 0);
            onCard = std::make_unique<GraphicsTexture>(Vector2Int::One, std::span(&nothing, 1), filter, wrap);
        }
    }

    std::future<DetailLevels> drawing;
    DetailLevels levels;
    std::unique_ptr<GraphicsTexture> onCard;
    const std::shared_ptr<SpareTexture> spare = ShareSpareTexture();
    // What goes to the card next.
    size_t level = 0;
    int row = 0;
};

PreparedSprite::PreparedSprite(Sprite &original) : original(&original) {
    const Texture *source = original.Texture();
    if (!source || std::max(source->Width(), source->Height()) <= Atlas::largestImage)
        return;
    std::optional<std::string> file = PictureFileOf(*source);
    if (!file)
        return;

    const bool isAhead = Graphics::Current() && !SteppedTime::IsOn();
    texture = Owned<StagedTexture>(
        new StagedTexture(source->Size(), std::move(*file), isAhead ? std::launch::async : std::launch::deferred));
    texture->SetName(source->Name());
    const Vector2 pivot(original.Pivot().x / original.Rect().width, original.Pivot().y / original.Rect().height);
    sprite = Sprite::Create(texture.get(), original.Rect(), pivot, original.PixelsPerUnit(), original.Border());
    if (isAhead)
        upload = texture->StartRoutine(texture->UploadOverFrames());
}

PreparedSprite::~PreparedSprite() = default;

}
