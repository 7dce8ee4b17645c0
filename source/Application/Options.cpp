#include "Application/Options.h"

#include "Foundation/Format.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

namespace {

struct Option {
    std::string_view name;
    // What follows the name; empty where nothing does.
    std::string_view value;
    std::string_view help;
    void (*apply)(Options &options, const std::string &value);
};

int32_t ParseCount(const std::string &text) {
    const auto count = TryParse<int32_t>(text, NumberStyle::Digits);
    if (!count || *count == 0)
        throw ArgumentError(Format("\"{0}\" is not a count", text));
    return *count;
}

Vector2Int ParseSize(const std::string &text) {
    const size_t cross = std::min(text.find('x'), text.size());
    return {ParseCount(text.substr(0, cross)), ParseCount(text.substr(std::min(cross + 1, text.size())))};
}

constexpr Option known[] = {
    {"--frames", "N", "end after N frames",
     [](Options &options, const std::string &value) { options.frames = ParseCount(value); }},
    {"--size", "WxH", "open the window with this size",
     [](Options &options, const std::string &value) { options.size = ParseSize(value); }},
    {"--screenshot", "FILE", "write the last frame to this PNG file",
     [](Options &options, const std::string &value) { options.screenshot = value; }},
    {"--data", "FOLDER", "keep saved files in this folder",
     [](Options &options, const std::string &value) { options.data = value; }},
    {"--demo", "NAME", "show a scene of the engine layer: hostside",
     [](Options &options, const std::string &value) { options.demo = value; }},
    {"--level", "N", "go to this level at once",
     [](Options &options, const std::string &value) { options.level = value; }},
    {"--autoplay", "", "let the game play a level by itself, without a window",
     [](Options &options, const std::string &) { options.isAutoplay = true; }},
    {"--screenshots", "FOLDER", "leave pictures of the autoplay there",
     [](Options &options, const std::string &value) { options.screenshots = value; }},
    {"--simulate", "LEVEL", "play a level many times without a window, and tell how it went",
     [](Options &options, const std::string &value) { options.simulate = value; }},
    {"--games", "N", "simulate N games",
     [](Options &options, const std::string &value) { options.games = ParseCount(value); }},
    {"--seed", "S", "the seed of the first simulated game, or of the autoplay",
     [](Options &options, const std::string &value) { options.seed = ParseCount(value); }},
    {"--greedy", "", "simulate a player who takes the best move, not any",
     [](Options &options, const std::string &) { options.isGreedy = true; }},
    {"--help", "", "show this text", [](Options &options, const std::string &) { options.wantsHelp = true; }},
};

}

Options Options::Parse(std::span<const char *const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const Option *option = std::ranges::find(known, name, &Option::name);
        if (option == std::end(known))
            throw ArgumentError(Format("There is no option {0}", name));
        if (!option->value.empty() && ++i == arguments.size())
            throw ArgumentError(Format("{0} needs {1}", name, option->value));
        option->apply(options, option->value.empty() ? "" : arguments[i]);
    }
    return options;
}

std::string Options::Usage() {
    std::string usage = "Usage: tarrowby [options]\n";
    for (const Option &option : known)
        usage += Format("  {0,-22}{1}\n", Format("{0} {1}", option.name, option.value), option.help);
    return usage;
}

}
