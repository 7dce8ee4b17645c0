/*
 * Turns tagged text into plain text, a list of styled runs, and the links and sprites that runs
 * refer to by index. The parser works from front to back: it copies text up to the next '<', tries
 * to read a tag there, and lets the tag change the style or add a character. Runs hold byte
 * offsets into the plain text, so runs must be begun and text appended in step. The style before
 * each open tag is kept until its end tag restores it.
 */
#include "Hostside/Text/RichText.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Hostside {

namespace {

// A tag's content: <name=value>, or <name key=value>.
struct Tag {
    // The three views point into the source text, so a tag must not outlive it. The key stays
    // empty for <name=value>.
    std::string_view name;
    std::string_view key;
    std::string_view value;
    bool isEnd = false;
};

// Anything longer is text, not a tag.
constexpr size_t longestTag = 256;

std::optional<Tag> ReadTag(std::string_view text) {
    const size_t end = text.substr(0, longestTag).find('>');
    if (end == std::string_view::npos)
        return std::nullopt;
    std::string_view content = text.substr(1, end - 1);
    Tag tag;
    tag.isEnd = content.starts_with('/');
    content.remove_prefix(tag.isEnd);
    const size_t nameEnd = std::min(content.find_first_of(" ="), content.size());
    tag.name = content.substr(0, nameEnd);
    content.remove_prefix(nameEnd);
    // For <sprite name="coin"> the content left here is ` name="coin"`, which gives the key "name"
    // and the value "coin" without quotes.
    if (const size_t equals = content.find('='); equals != std::string_view::npos) {
        tag.key = content.substr(0, equals);
        tag.key.remove_prefix(std::min(tag.key.find_first_not_of(' '), tag.key.size()));
        tag.value = content.substr(equals + 1);
        if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"')
            tag.value = tag.value.substr(1, tag.value.size() - 2);
    }
    return tag;
}

// Reads a number before a unit; nullopt if it is no positive number.
std::optional<float> ReadNumber(std::string_view text, std::string_view unit) {
    if (!text.ends_with(unit))
        return std::nullopt;
    const std::optional<float> number = TryParse<float>(text.substr(0, text.size() - unit.size()));
    return number && *number > 0 && *number < 10'000 ? number : std::nullopt;
}

// Changes only the caller's copy of the style. If it returns false, that copy is dropped and the
// tag stays as text.
bool Apply(const Tag &tag, TextStyle &style, StyledText &text) {
    if (tag.name == "b") {
        style.isBold = true;
    } else if (tag.name == "i") {
        style.isItalic = true;
    } else if (tag.name == "color") {
        const std::optional<Color> color = Color::TryParse(tag.value);
        if (!color)
            return false;
        style.color = *color;
    } else if (tag.name == "size") {
        const std::optional<float> percent = ReadNumber(tag.value, "%");
        const std::optional<float> size = ReadNumber(tag.value, "");
        if (!percent && !size)
            return false;
        // "150%" gives size 0 and factor 1.5; "48" gives size 48 and factor 1. Both are set, so an
        // inner size tag fully replaces an outer one.
        style.size = percent ? 0 : *size;
        style.sizeFactor = percent ? *percent / 100 : 1;
    } else if (tag.name == "mspace") {
        const std::optional<float> advance = ReadNumber(tag.value, "em");
        if (!advance)
            return false;
        style.fixedAdvance = *advance;
    } else if (tag.name == "link") {
        style.link = int(text.links.size());
        text.links.emplace_back(tag.value);
    } else {
        return false;
    }
    return true;
}

std::optional<TextSprite> ReadSprite(const Tag &tag) {
    if (tag.name != "sprite" || tag.isEnd)
        return std::nullopt;
    // <sprite=coin> has no key and also counts as a name. A sprite tag with a bad index is refused
    // here and by Apply(), and so stays as text.
    if (tag.key == "name" || tag.key.empty())
        return TextSprite{std::string(tag.value)};
    const std::optional<int> index = TryParse<int>(tag.value);
    return tag.key == "index" && index ? std::optional(TextSprite{{}, *index}) : std::nullopt;
}

class Parser {
public:
    // The run at 0 ensures that runs.back() exists before any tag is read.
    explicit Parser(std::string_view source) : source(source) { result.runs.push_back({0, {}}); }

    StyledText Parse() {
        while (!source.empty()) {
            const size_t plain = std::min(source.find('<'), source.size());
            result.text += source.substr(0, plain);
            source.remove_prefix(plain);
            if (source.empty())
                break;
            const std::optional<Tag> tag = ReadTag(source);
            if (tag && Take(*tag)) {
                source.remove_prefix(source.find('>') + 1);
            } else {
                // Only the '<' is used up, since a real tag may follow before the same '>': in "a
                // < b <i>", the <i> is still found.
                result.text += '<';
                source.remove_prefix(1);
            }
        }
        return std::move(result);
    }

private:
    struct OpenTag {
        std::string_view name;
        // The style before the tag.
        TextStyle outer;
    };

    bool Take(const Tag &tag) {
        if (const std::optional<TextSprite> sprite = ReadSprite(tag)) {
            // A copy, since BeginRun() changes the list that holds the original. The place-holding
            // character must be added between the two calls, or the second would drop the sprite's
            // run as empty.
            const TextStyle style = result.runs.back().style;
            BeginRun(style, int(result.sprites.size()));
            result.sprites.push_back(*sprite);
            AppendCharacter(result.text, U'\uFFFC');
            BeginRun(style, -1);
            return true;
        }
        if (tag.name == "br") {
            result.text += '\n';
            return true;
        }
        TextStyle style = result.runs.back().style;
        if (!tag.isEnd) {
            if (!Apply(tag, style, result))
                return false;
            // The outer style comes from the current run, as Apply() has already changed `style`.
            open.push_back({tag.name, result.runs.back().style});
        } else {
            const auto last =
                std::find_if(open.rbegin(), open.rend(), [&](const OpenTag &o) { return o.name == tag.name; });
            if (last == open.rend())
                return false;
            // Must come before the erasing, which invalidates `last`.
            Restore(tag.name, last->outer, style);
            open.erase(std::next(last).base());
        }
        BeginRun(style, -1);
        return true;
    }

    // Tags may overlap, so only what this tag has changed is restored.
    static void Restore(std::string_view name, const TextStyle &outer, TextStyle &style) {
        // In <b>x<i>y</b>z</i>, the style saved for <i> is bold. Restoring all of it at </i> would
        // make the text bold again after </b>.
        if (name == "b")
            style.isBold = outer.isBold;
        else if (name == "i")
            style.isItalic = outer.isItalic;
        else if (name == "color")
            style.color = outer.color;
        else if (name == "size")
            std::tie(style.size, style.sizeFactor) = std::tie(outer.size, outer.sizeFactor);
        else if (name == "mspace")
            style.fixedAdvance = outer.fixedAdvance;
        else
            style.link = outer.link;
    }

    // A run that has no characters yet is replaced, so <b><i>x leaves one run, not three.
    void BeginRun(const TextStyle &style, int sprite) {
        if (result.runs.back().begin == result.text.size())
            result.runs.pop_back();
        result.runs.push_back({result.text.size(), style, sprite});
    }

    std::string_view source;
    StyledText result;
    std::vector<OpenTag> open;
};

}

StyledText ParseRichText(std::string_view text) { return Parser(text).Parse(); }

}
