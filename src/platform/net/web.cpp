#include "platform/net/web.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/io/files.h"
#include "platform/io/resources.h"
#include "platform/scene/time.h"

namespace engine {

struct WebRequest::State {
    std::string address;
    float patience;
    int64_t frame = Time::FrameCount();   // in which it was asked
    double asked = Time::RealTicks();
    WebAnswer answer;
    std::atomic<bool> answered = false;

    void Finish(WebAnswer result) {
        answer = std::move(result);
        answered.store(true, std::memory_order_release);
    }
};

namespace {

using State = WebRequest::State;

constexpr size_t longestAnswer = 16 << 20;   // bytes; whoever sends more isn't who we think
std::optional<Web::StandIn> standInNow;

size_t Take(const char* bytes, size_t, size_t count, void* text) {
    auto* taken = static_cast<std::string*>(text);
    if (taken->size() + count > longestAnswer) return 0;   // ends the transfer
    taken->append(bytes, count);
    return count;
}

// Carries all transfers at once on a thread of its own, which begins with the first.
class Carrier {
public:
    static Carrier& Instance() {
        static Carrier carrier;
        return carrier;
    }

    void Add(std::shared_ptr<State> state) {
        std::lock_guard lock(mutex);
        waiting.push_back(std::move(state));
        if (!thread.joinable()) thread = std::thread([this] { Run(); });
        curl_multi_wakeup(transfers);
    }

private:
    struct Transfer {
        std::shared_ptr<State> state;
        std::string text;
    };

    Carrier() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
    }
    ~Carrier() {
        isEnding = true;
        curl_multi_wakeup(transfers);
        if (thread.joinable()) thread.join();
        curl_multi_cleanup(transfers);
        curl_global_cleanup();
    }

    void Run() {
        while (!isEnding) {
            {
                std::lock_guard lock(mutex);
                for (std::shared_ptr<State>& state : waiting) Begin(std::move(state));
                waiting.clear();
            }
            int running = 0, left = 0;
            curl_multi_perform(transfers, &running);
            while (const CURLMsg* message = curl_multi_info_read(transfers, &left)) {
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            }
            curl_multi_poll(transfers, nullptr, 0, 1000, nullptr);
        }
        while (!underWay.empty()) Release(underWay.back());
    }

    void Begin(std::shared_ptr<State> state) {
        CURL* handle = curl_easy_init();
        auto* transfer = new Transfer{std::move(state), {}};
        curl_easy_setopt(handle, CURLOPT_URL, transfer->state->address.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(transfer->state->patience * 1000));
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);   // leaving the game doesn't wait for a name server
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Take);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer->text);
        curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer);
        curl_multi_add_handle(transfers, handle);
        underWay.push_back(handle);
    }

    void End(CURL* handle, CURLcode result) {
        Transfer& transfer = TransferOf(handle);
        if (result == CURLE_OK) transfer.state->Finish({true, std::move(transfer.text)});
        else transfer.state->Finish({false, curl_easy_strerror(result)});
        Release(handle);
    }

    static Transfer& TransferOf(CURL* handle) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        return *transfer;
    }

    void Release(CURL* handle) {
        Transfer* transfer = &TransferOf(handle);
        std::erase(underWay, handle);
        curl_multi_remove_handle(transfers, handle);
        curl_easy_cleanup(handle);
        delete transfer;
    }

    CURLM* transfers;
    std::vector<CURL*> underWay;   // of the thread alone
    std::mutex mutex;
    std::vector<std::shared_ptr<State>> waiting;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

WebAnswer ReadResource(const std::string& path) {
    std::optional<std::string> text = ReadFile(FindResource(path).string());
    return text ? WebAnswer{true, *text} : WebAnswer{false, "there is no " + path};
}

bool IsConnected() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return true;   // nobody knows; the request will tell
    bool found = false;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        bool isNetwork = one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        found |= isNetwork && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(first);
    return found;
}

}   // namespace

bool WebRequest::IsRunning() const {
    if (state->frame == Time::FrameCount()) return true;
    if (state->answered.load(std::memory_order_acquire)) return false;
    if (!standInNow || Time::RealTicks() - state->asked < Time::ToTicks(state->patience)) return true;
    state->Finish({false, "nobody answered"});
    return false;
}

const WebAnswer& WebRequest::Answer() const { return state->answer; }

WebRequest Web::Get(const std::string& address, float patience) {
    auto state = std::make_shared<State>();
    state->address = address;
    state->patience = patience;
    bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    if (standInNow && (isWeb || standInNow->answer)) {
        std::optional<WebAnswer> answer;
        if (!standInNow->hasNetwork) answer = WebAnswer{false, "there is no network"};
        else if (standInNow->answer) answer = standInNow->answer(address);
        if (answer) state->Finish(*answer);
    } else if (!isWeb) state->Finish(ReadResource(address));
    else Carrier::Instance().Add(state);
    return WebRequest(state);
}

// Screens ask each frame; the device is asked once a second.
bool Web::HasNetwork() {
    if (standInNow) return standInNow->hasNetwork;
    static bool known = false;
    static double asked = -1e9;
    if (double now = Time::RealTicks(); now - asked >= Time::ticksPerSecond || now < asked) {
        asked = now;
        known = IsConnected();
    }
    return known;
}

void Web::Use(std::optional<StandIn> standIn) { standInNow = std::move(standIn); }

std::string EscapeForWeb(std::string_view text) {
    static constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
    std::string escaped;
    for (char letter : text) {
        if (plain.find(letter) != plain.npos) {
            escaped += letter;
            continue;
        }
        auto byte = static_cast<unsigned char>(letter);
        escaped += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
    return escaped;
}

}   // namespace engine
