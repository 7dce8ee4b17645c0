#include <charconv>
#include <cstdio>
#include <cstring>
#include <string_view>

namespace {

constexpr const char *usage = "Usage: tarrowby [--frames N]\n"
                              "  --frames N  end after N frames\n"
                              "  --help      show this text\n";

}

int main(int count, char **arguments) {
    long frames = 0;
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        if (argument == "--help") {
            std::fputs(usage, stdout);
            return 0;
        }
        if (argument == "--frames" && i + 1 < count) {
            const char *text = arguments[++i];
            const char *end = text + std::strlen(text);
            auto [stop, error] = std::from_chars(text, end, frames);
            if (error == std::errc() && stop == end && frames > 0)
                continue;
        }
        std::fputs(usage, stderr);
        return 2;
    }
    std::printf("Tarrowby has no frames to show yet (asked for %ld).\n", frames);
    return 0;
}
