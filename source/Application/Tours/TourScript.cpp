/*
 * Turns a tour's script into one flat list of lines that the tour can play by index. The text is
 * read into lines with place and indent, and blocks are then walked recursively: a line is a step,
 * a loop whose block is walked once per item, or a script whose own lines are walked in its place.
 * All of them append to the same list, so its order is the order of play. Variables travel down in
 * copies of Surroundings, so nothing that a loop or script sets reaches the lines after it.
 */
#include "Application/Tours/TourScript.h"

#include "Application/Startup.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <map>

namespace Tarrowby {

namespace {

// A failure whose message names file and line already.
class ScriptError : public TourFailure {
    using TourFailure::TourFailure;
};

// `indent` counts leading characters, so a tab weighs as much as one space.
struct WrittenLine {
    std::string place;
    size_t indent;
    std::string text;
};
using WrittenLines = std::span<const WrittenLine>;

// The loops and scripts around a line, and the variables that they give it.
struct Surroundings {
    // The keys include the dollar, as in "$1" or "$round".
    std::map<std::string, std::string> variables;
    // Each entry begins with a line break and the innermost comes first, so the trail can be put
    // right behind a message.
    std::string trail;
    // Counts nested scripts only; loops don't add to it.
    int depth = 0;
};

// Removes a comment: the whole line if it begins with "#", or else all from a "#" that stands alone, since "#board"
// names a part of an asset.
std::string WithoutComment(std::string_view line) {
    const std::string text = Trim(line);
    // Quoted words stay whole here, so a "#" inside quotes never stands alone. "wait 2s # bakes"
    // is cut at the third word, and the recursive call trims the rest to "wait 2s".
    for (const std::string_view word : SplitOutsideQuotes(text, ' ')) {
        if (word == "#")
            return WithoutComment(text.substr(0, word.data() - text.data()));
    }
    return text.starts_with('#') ? "" : text;
}

std::vector<WrittenLine> ReadWrittenLines(const std::string &name) {
    // A name with ".tour" is a path as it stands; any other name is looked up in Folder().
    const std::filesystem::path file =
        name.ends_with(".tour") ? std::filesystem::path(name) : TourScript::Folder() / (name + ".tour");
    if (!is_regular_file(file))
        throw TourFailure("There is no tour " + file.string());
    const std::string shownName = proximate(file).string();
    std::vector<WrittenLine> lines;
    int number = 0;
    for (const std::string &line : Split(ReadFile(file), '\n')) {
        // Counts blank lines and comments too, so that the number agrees with the file.
        ++number;
        if (std::string text = WithoutComment(line); !text.empty())
            lines.push_back({Format("{0}:{1}", shownName, number), line.find_first_not_of(" \t"), std::move(text)});
    }
    return lines;
}

// Replaces variables by their values. A dollar before anything but the name of a variable stays, as in a price.
std::string FillVariables(std::string_view text, const Surroundings &around) {
    std::string filled;
    // A name is the longest run of small letters and digits: "$10" is never "$1" and a zero, and
    // "$ns" doesn't fill "$n". Inserted values aren't searched again, so a dollar in a value
    // stays.
    for (size_t dollar; (dollar = text.find('$')) != text.npos;) {
        const size_t end =
            std::min(text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789", dollar + 1), text.size());
        const std::string name(text.substr(dollar, end - dollar));
        const auto variable = around.variables.find(name);
        filled += text.substr(0, dollar);
        filled += variable == around.variables.end() ? name : variable->second;
        text.remove_prefix(end);
    }
    return filled += text;
}

// Reads a list such as "spoon, mitt" or "1..3, 8".
std::vector<std::string> ReadItems(std::string_view list) {
    std::vector<std::string> items;
    for (const std::string_view item : SplitOutsideQuotes(list, ',')) {
        const std::vector<std::string> ends = Split(item, "..");
        const auto first = TryParse<int32_t>(ends.front()), last = TryParse<int32_t>(ends.back());
        // Without ".." there is one part, which is both front and back, so a plain "8" is kept as
        // text. "1..3" gives 1, 2 and 3, and "1..0" gives nothing.
        if (ends.size() != 2 || !first || !last) {
            items.push_back(Trim(item));
            continue;
        }
        for (int32_t number = *first; number <= *last; ++number)
            items.push_back(ToText(number));
    }
    return items;
}

class ScriptReader {
public:
    void AddScript(const std::string &name, const std::vector<std::string> &arguments, Surroundings around) {
        constexpr int deepest = 20;
        // `around` is a copy, so the depth grows along one chain of calls and not with each script
        // that is run. A script that runs itself would otherwise recurse without end.
        if (++around.depth > deepest)
            throw TourFailure("The script runs itself");
        // A script sees only its own arguments, not the variables of the loop or script that runs
        // it.
        around.variables.clear();
        for (size_t i = 0; i < arguments.size(); ++i)
            around.variables[Format("${0}", i + 1)] = arguments[i];
        AddBlock(ReadWrittenLines(name), around);
    }

    TourScript script;

private:
    // The block of a line is the run of more deeply indented lines below it. With indents 0, 4, 8,
    // 0 the first line takes the next two, and the walk goes on at the fourth.
    void AddBlock(WrittenLines lines, const Surroundings &around) {
        while (!lines.empty()) {
            const WrittenLine &line = lines.front();
            size_t end = 1;
            while (end < lines.size() && lines[end].indent > line.indent)
                ++end;
            // Filling comes before parsing, so variables can stand in loop heads, script names and
            // steps. A loop's block is still unfilled when it is passed down, and is filled anew
            // for each item.
            const std::string text = FillVariables(line.text, around);
            try {
                AddLine(line.place, text, lines.subspan(1, end - 1), around);
            } catch (const ScriptError &) {
                // The innermost line has already added its place. This handler must come before
                // the one for Error, which would add the place of every line around it as well.
                throw;
            } catch (const Error &error) {
                throw ScriptError(Format("{0}: {1}{2}\n{3}", line.place, text, around.trail, error.Message()));
            }
            lines = lines.subspan(end);
        }
    }

    void AddLine(const std::string &place, std::string_view text, WrittenLines block, const Surroundings &around) {
        // Catches both mistakes at once: a colon without a block, and a block without a colon.
        if (text.ends_with(':') == block.empty())
            throw TourFailure("A loop ends with a colon, and only its steps are indented");
        if (!block.empty())
            return AddLoop(place, text.substr(0, text.size() - 1), block, around);
        const std::vector<std::string_view> words = SplitOutsideQuotes(text, ' ');
        if (words.size() < 2 || words[0] != "run")
            return script.lines.push_back(
                {Format("{0}: {1}{2}", place, text, around.trail), TourVocabulary::ReadStep(text)});
        Surroundings inner = around;
        inner.trail = Format("\n  run by {0}{1}", place, around.trail);
        // Everything after the script's name is a list: "run bake spoon, 3" sets $1 to "spoon" and
        // $2 to "3". A range such as "1..3" becomes three arguments.
        AddScript(std::string(words[1]), ReadItems({words[1].end(), text.end()}), inner);
    }

    void AddLoop(const std::string &place, std::string_view head, WrittenLines block, const Surroundings &around) {
        const std::vector<std::string_view> words = SplitOutsideQuotes(head, ' ');
        const bool ends = words.size() > 3 && words[2] == "until";
        const bool repeats = (words.size() == 2 || ends) && words[0] == "repeat" && TryParse<int32_t>(words[1]);
        if (!repeats && (words.size() < 4 || words[0] != "for" || !words[1].starts_with('$') || words[2] != "in"))
            throw TourFailure("A loop is \"repeat NUMBER:\", \"repeat NUMBER until CONDITION:\" or "
                              "\"for $name in ITEM, ITEM:\"");
        const std::string variable(repeats ? "$round" : words[1]);
        // "repeat 3" is played as a loop over "1..3" with the variable $round. For "repeat 0"
        // there are no items, so its block isn't even parsed.
        const std::string items = repeats ? Format("1..{0}", words[1]) : std::string(words[3].begin(), head.end());
        std::vector<size_t> exits;
        for (const std::string &item : ReadItems(items)) {
            // The condition comes before each round, so the loop can end without playing any step,
            // and nothing is checked after the last round. Only "repeat" gets here with `ends`,
            // since "for" needs "in" where "until" would be.
            if (ends) {
                exits.push_back(script.lines.size());
                script.lines.push_back({.origin = Format("{0}: {1}{2}", place, head, around.trail),
                                        .condition = TourVocabulary::ReadCondition({words[3].begin(), head.end()})});
            }
            Surroundings inner = around;
            inner.variables[variable] = item;
            inner.trail = Format("\n  with {0} = {1} of {2}{3}", variable, item, place, around.trail);
            AddBlock(block, inner);
        }
        // The loop's end is known only when all rounds are unrolled. For two rounds of two steps
        // from index 0, the conditions lie at 0 and 3, and both get `next` = 6. If the loop ends
        // the script, that is one past the last line.
        for (const size_t exit : exits)
            script.lines[exit].next = script.lines.size();
    }
};

}

std::filesystem::path TourScript::Folder() { return FindInProject("tests/tours"); }

TourScript TourScript::Read(const std::string &name, const std::vector<std::string> &arguments) {
    ScriptReader reader;
    reader.script.name = name;
    reader.AddScript(name, arguments, {});
    // A member of a local object isn't moved by itself on return, so without std::move all lines
    // would be copied.
    return std::move(reader.script);
}

}
