#pragma once

#include "backend/request.h"

// The calls that say who the caller is.
namespace backend {

class Service;

protocol::ServiceInfo Hello(Service& service, Session& session, const protocol::Hello& call);

protocol::Login DeviceLogin(Request& request, const protocol::DeviceLogin& call);
protocol::Empty LinkDevice(Request& request, const protocol::LinkDevice& call);
protocol::Profile GetProfile(Request& request, const protocol::GetProfile& call);

protocol::Pilot PilotSignIn(Request& request, const protocol::PilotSignIn& call);
protocol::Profile LinkPilot(Request& request, const protocol::LinkPilot& call);
protocol::Login PilotLogin(Request& request, const protocol::PilotLogin& call);
protocol::Empty SetAvatar(Request& request, const protocol::SetAvatar& call);

}   // namespace backend
