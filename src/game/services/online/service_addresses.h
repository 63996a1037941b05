#pragma once

#include "platform/net/web.h"

// Answers the web addresses that begin with "service:" over the service's connection, in the formats that a web server
// in their place would use:
//
//     json      {"country": "DE"}, the region that the device is set to
//     mail      the caller's mail as CSV: a header, then mail id, account id, an unused cell and the text
//     support   a form whose second field is a message to the operator
void AnswerServiceAddress(const std::string& path, const Web::Form& form, Web::Finish finish);
