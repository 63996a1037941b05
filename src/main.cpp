#include <cstdio>

#include "platform/scene/describe.h"

// --components [part of a name]   what templates can be made of
int main(int count, char** words) {
    if (count > 1 && std::string_view(words[1]) == "--components") {
        std::fputs(DescribeComponents(count > 2 ? words[2] : "").c_str(), stdout);
    }
    return 0;
}
