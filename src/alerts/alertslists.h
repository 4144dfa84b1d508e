#pragma once

class RecordLists;

void addAlertsLists(RecordLists &lists);
