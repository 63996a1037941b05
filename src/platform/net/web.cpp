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
    std::string url;
    float timeout;
    int64_t frame = Time::FrameCount();   // when the request was made
    double startTicks = Time::RealTicks();
    WebResponse response;
    std::atomic<bool> done = false;

    void Finish(WebResponse result) {
        response = std::move(result);
        done.store(true, std::memory_order_release);
    }
};

namespace {

using State = WebRequest::State;

constexpr size_t maxResponseSize = 16 << 20;   // bytes; our servers never send this much
std::optional<Web::Fake> activeFake;

size_t AppendBody(const char* bytes, size_t, size_t count, void* userData) {
    auto* body = static_cast<std::string*>(userData);
    if (body->size() + count > maxResponseSize) return 0;   // aborts the transfer
    body->append(bytes, count);
    return count;
}

// Runs all transfers concurrently on one background thread, started by the first request.
class HttpWorker {
public:
    static HttpWorker& Instance() {
        static HttpWorker worker;
        return worker;
    }

    void Add(std::shared_ptr<State> state) {
        std::lock_guard lock(mutex);
        pending.push_back(std::move(state));
        if (!thread.joinable()) thread = std::thread([this] { Run(); });
        curl_multi_wakeup(transfers);
    }

private:
    struct Transfer {
        std::shared_ptr<State> state;
        std::string body;
    };

    HttpWorker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
    }
    ~HttpWorker() {
        isStopping = true;
        curl_multi_wakeup(transfers);
        if (thread.joinable()) thread.join();
        curl_multi_cleanup(transfers);
        curl_global_cleanup();
    }

    void Run() {
        while (!isStopping) {
            {
                std::lock_guard lock(mutex);
                for (std::shared_ptr<State>& state : pending) Begin(std::move(state));
                pending.clear();
            }
            int running = 0, left = 0;
            curl_multi_perform(transfers, &running);
            while (const CURLMsg* message = curl_multi_info_read(transfers, &left)) {
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            }
            curl_multi_poll(transfers, nullptr, 0, 1000, nullptr);
        }
        while (!active.empty()) Release(active.back());
    }

    void Begin(std::shared_ptr<State> state) {
        CURL* handle = curl_easy_init();
        auto* transfer = new Transfer{std::move(state), {}};
        curl_easy_setopt(handle, CURLOPT_URL, transfer->state->url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(transfer->state->timeout * 1000));
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);   // don't wait for DNS lookups on exit
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, AppendBody);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer->body);
        curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer);
        curl_multi_add_handle(transfers, handle);
        active.push_back(handle);
    }

    void End(CURL* handle, CURLcode result) {
        Transfer& transfer = TransferOf(handle);
        if (result == CURLE_OK) transfer.state->Finish({true, std::move(transfer.body)});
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
        std::erase(active, handle);
        curl_multi_remove_handle(transfers, handle);
        curl_easy_cleanup(handle);
        delete transfer;
    }

    CURLM* transfers;
    std::vector<CURL*> active;   // worker thread only
    std::mutex mutex;
    std::vector<std::shared_ptr<State>> pending;
    std::atomic<bool> isStopping = false;
    std::thread thread;
};

WebResponse ReadResource(const std::string& path) {
    std::optional<std::string> text = ReadFile(FindResource(path).string());
    return text ? WebResponse{true, *text} : WebResponse{false, "resource not found: " + path};
}

bool IsConnected() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return true;   // unknown, so let the request try
    bool found = false;
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        bool isNetwork =
            entry->ifa_addr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
        found |= isNetwork && (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(first);
    return found;
}

}   // namespace

bool WebRequest::IsRunning() const {
    if (state->frame == Time::FrameCount()) return true;
    if (state->done.load(std::memory_order_acquire)) return false;
    if (!activeFake || Time::RealTicks() - state->startTicks < Time::ToTicks(state->timeout)) return true;
    state->Finish({false, "timed out"});
    return false;
}

const WebResponse& WebRequest::Response() const { return state->response; }

WebRequest Web::Get(const std::string& url, float timeout) {
    auto state = std::make_shared<State>();
    state->url = url;
    state->timeout = timeout;
    bool isHttp = url.starts_with("https://") || url.starts_with("http://");
    if (activeFake && (isHttp || activeFake->respond)) {
        std::optional<WebResponse> response;
        if (!activeFake->hasNetwork) response = WebResponse{false, "no network connection"};
        else if (activeFake->respond) response = activeFake->respond(url);
        if (response) state->Finish(*response);
    } else if (!isHttp) state->Finish(ReadResource(url));
    else HttpWorker::Instance().Add(state);
    return WebRequest(state);
}

// Screens call this every frame, so the result is cached for a second.
bool Web::HasNetwork() {
    if (activeFake) return activeFake->hasNetwork;
    static bool isConnected = false;
    static double lastCheck = -1e9;
    if (double now = Time::RealTicks(); now - lastCheck >= Time::ticksPerSecond || now < lastCheck) {
        lastCheck = now;
        isConnected = IsConnected();
    }
    return isConnected;
}

void Web::SetFake(std::optional<Fake> fake) { activeFake = std::move(fake); }

std::string UrlEncode(std::string_view text) {
    if (text.empty()) return {};   // curl takes a length of 0 to mean a null-terminated string
    std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    if (!escaped) throw std::bad_alloc();
    return escaped.get();
}

}   // namespace engine
