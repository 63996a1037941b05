#include <cstdio>

#include "platform/application.h"
#include "platform/scene/describe.h"

// [scene]                         begins there instead of where the game begins
// --components [part of a name]   what templates can be made of
int main(int count, char** words) {
    std::string first = count > 1 ? words[1] : "ProvingGround";
    if (first == "--components") {
        std::fputs(DescribeComponents(count > 2 ? words[2] : "").c_str(), stdout);
        return 0;
    }
    return Application::Run(first);
}
