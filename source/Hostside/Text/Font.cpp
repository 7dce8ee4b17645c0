/*
 * Opens the files that a font asset names and picks a face for each character and style. OnLoaded
 * passes the names to OpenFace, which tries the content, then the system's folders, and keeps each
 * opened face in a process-wide table, so fonts that name the same file share one face. FindFace
 * asks the font's own face first and then its fallbacks in their order. Fonts hold plain pointers
 * into that table, so a face must not be removed from it while fonts live.
 */
#include "Hostside/Text/Font.h"

#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Text/LoadedFonts.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>

namespace Hostside {

void Font::Describe(TypeDescription<Font> type) {
    type.Base<DataAsset>().Fields<&Font::regular, &Font::bold, &Font::italic, &Font::boldItalic, &Font::fallbacks>();
}
DESCRIBED_TYPE(Font, "Hostside.Font")

namespace {

// The opened font files by name. They stay open, because texts and pictures refer to their glyphs.
struct OpenFaces {
    // A name that could not be opened keeps a null entry, and the next OpenFace tries it again.
    std::map<std::string, std::unique_ptr<const FontFace>> byName;
    std::vector<std::unique_ptr<const FontFace>> fromMemory;
};
constinit ProcessWide<OpenFaces> openFaces;
constinit ProcessWide<std::vector<Ref<Font>>> loadedFonts;

// The folders come in the order in which they are searched, the user's own first. An unset
// variable counts as an empty list and adds nothing.
std::vector<std::filesystem::path> SystemFolders() {
    std::vector<std::filesystem::path> folders;
    const auto add = [&folders](const char *list, std::string_view below) {
        for (const std::string &folder : SplitNonEmpty(list ? list : "", ":"))
            folders.push_back(std::filesystem::path(folder) / below);
    };
    add(std::getenv("XDG_DATA_HOME"), "fonts");
    add(std::getenv("HOME"), ".local/share/fonts");
    const char *shared = std::getenv("XDG_DATA_DIRS");
    add(shared && *shared ? shared : "/usr/local/share:/usr/share", "fonts");
    return folders;
}

// Only the last part of the name counts: "fonts/A.ttf" finds "A.ttf" at any depth, and the first
// match wins.
std::optional<std::string> FindInSystem(const std::filesystem::path &name) {
    std::error_code error;
    for (const std::filesystem::path &folder : SystemFolders()) {
        std::filesystem::recursive_directory_iterator file(
            folder, std::filesystem::directory_options::skip_permission_denied, error);
        // A folder that does not exist sets the error instead of throwing, which ends its loop;
        // the search goes on with the next folder.
        for (; !error && file != std::filesystem::end(file); file.increment(error)) {
            if (file->path().filename() == name.filename())
                return ReadFile(file->path());
        }
    }
    return std::nullopt;
}

const FontFace *OpenFace(const std::string &name) {
    // A reference into the map stays valid while others are added, so assigning to it below fills
    // the table.
    std::unique_ptr<const FontFace> &face = openFaces.Get().byName[name];
    if (face || name.empty())
        return face.get();
    std::optional<std::string> file = ContentLoader::Current().LoadText(name);
    if (!file)
        file = FindInSystem(name);
    if (!file) {
        Console::ContentError("There is no font \"" + name + "\"");
        return nullptr;
    }
    try {
        face = std::make_unique<FontFace>(std::move(*file));
    } catch (const FormatError &error) {
        Console::ContentError(name + ": " + error.Message());
    }
    return face.get();
}

}

Font *Font::Default() { return ContentLoader::Current().Load<Font>("fonts/Default").Get(); }

Owned<Font> Font::Create(std::string file, std::string name) {
    // Opened before the asset is made, so that bytes that are no font throw without leaving an
    // asset behind.
    auto face = std::make_unique<FontFace>(std::move(file));
    Owned<Font> font = CreateAsset<Font>(std::move(name));
    font->faces[0] = openFaces.Get().fromMemory.emplace_back(std::move(face)).get();
    return font;
}

void Font::OnLoaded() {
    // OwnFace unpacks the faces in this same order.
    faces = {OpenFace(regular), OpenFace(bold), OpenFace(italic), OpenFace(boldItalic)};
    loadedFonts.Get().push_back(this);
}

std::vector<Ref<Font>> LoadedFonts() {
    std::erase(loadedFonts.Get(), nullptr);
    return loadedFonts.Get();
}

void Font::SetFallbacks(std::vector<Ref<Font>> fonts) {
    fallbacks = std::move(fonts);
    for (Label *label : Stage::Current().FindComponents<Label>(true))
        label->OnTextChanged();
}

// With both styles wanted but no file for both, a bold face is slanted before an italic one is
// thickened.
Font::Choice Font::OwnFace(bool isBold, bool isItalic) const {
    // Chooses the face of the nearest style, and whether its glyphs must be thickened or slanted.
    const auto &[plain, thick, slanted, both] = faces;
    if (isBold && isItalic && both)
        return {both, false, false};
    if (isBold && thick)
        return {thick, false, isItalic};
    if (isItalic && slanted)
        return {slanted, isBold, false};
    return {plain, isBold, isItalic};
}

Font::Choice Font::FindFace(char32_t character, bool isBold, bool isItalic) const {
    const Choice own = OwnFace(isBold, isItalic);
    if (own.face && own.face->Has(character))
        return own;
    // Ends a search that has reached this font again, since fonts may be fallbacks of each other.
    if (std::exchange(isAsked, true))
        return {};
    Choice found;
    for (size_t i = 0; i < fallbacks.size() && !found.face; ++i) {
        if (fallbacks[i])
            found = fallbacks[i]->FindFace(character, isBold, isItalic);
    }
    // Without this, later searches would skip the fallbacks.
    isAsked = false;
    return found;
}

}
